import { escapeRegExp } from "es-toolkit";
import { toRegExp } from "#core/utilities/texts/search.ts";
import type { LogLine } from "./contracts.ts";
import { formatLine, type LineFormat } from "./format-line.ts";
import { toPlainText } from "./text-widths.ts";

type LogSearch = {
  readonly text: string;
  readonly strictCase: boolean;
  readonly regExp: boolean;
};

/** Nothing for no search, and for an expression that is not finished yet. */
export const toPattern = ({ text, strictCase, regExp }: LogSearch): RegExp | undefined =>
  text ? toRegExp(regExp ? text : escapeRegExp(text), strictCase ? "g" : "gi") : undefined;

export type Match = { readonly start: number; readonly end: number };

export const findMatches = (text: string, pattern: RegExp): readonly Match[] =>
  Array.from(text.matchAll(pattern), ({ index, 0: found }) => ({
    start: index,
    end: index + found.length,
  })).filter(({ start, end }) => end > start);

/** The matches in what a container has written, by their places in all that its line shows. */
export const findMatchesInLine = (
  line: LogLine,
  format: LineFormat,
  pattern: RegExp,
): readonly Match[] => {
  const content = toPlainText(line.content);
  const before = formatLine(line, format).formattedMessage.length - content.length;

  return findMatches(content, pattern).map(({ start, end }) => ({
    start: start + before,
    end: end + before,
  }));
};

/** Most texts have none, and telling so is quick. */
export const countMatches = (text: string, pattern: RegExp): number =>
  text.search(pattern) === -1 ? 0 : findMatches(text, pattern).length;
