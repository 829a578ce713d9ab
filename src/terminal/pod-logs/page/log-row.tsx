/*
 * Draws the text of one log line: time and resource name if the format has them, then the content
 * with its terminal colours. The line is first split into spans of equal look, each knowing where
 * it starts in the shown text. Search matches are found in the same line and format, and are laid
 * over the spans by position. `draw` cuts out a stretch of that text, either the whole line or,
 * for a very long one, each of the pieces that the list asks for.
 */
import Anser, { type AnserJsonEntry } from "anser";
import { type ComponentProps, type CSSProperties, type ReactNode, useMemo } from "react";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { getBackgroundOfWhite, getReadableText } from "#core/utilities/texts/readable-colors.ts";
import type { LogLine } from "../contracts.ts";
import { type FormattedContent, formatLine, type LineFormat } from "../format-line.ts";
import { findMatchesInLine, type Match } from "../search-lines.ts";

const decorations: Readonly<Record<string, CSSProperties>> = {
  bold: { fontWeight: "bold" },
  dim: { opacity: 0.5 },
  italic: { fontStyle: "italic" },
  hidden: { visibility: "hidden" },
  strikethrough: { textDecoration: "line-through" },
  underline: { textDecoration: "underline" },
  blink: { textDecoration: "blink" },
};

/** How a piece of a line looks that a program has coloured. */
export const getStyle = ({
  fg,
  bg,
  decorations: names,
}: Pick<AnserJsonEntry, "fg" | "bg" | "decorations">): CSSProperties | undefined => {
  // Missing colours and unknown decorations give null or undefined here, which `Object.assign`
  // passes over.
  const style = Object.assign(
    {},
    bg && { background: `rgb(${bg})` },
    // On a background of its own a colour is as the program wants it.
    fg && { color: bg ? `rgb(${fg})` : getReadableText(`rgb(${fg})`) },
    ...names.map((name) => decorations[name]),
  );

  return Object.keys(style).length > 0 ? style : undefined;
};

/** The same name always has the same colour. */
const getNameColor = (name: string): string => {
  // Taking the remainder at each step keeps the number a hue from 0 to 359. For "ab" it is 97
  // after the first letter, then (97 * 31 + 98) % 360 = 225.
  let hash = 0;

  for (const character of name) {
    hash = (hash * 31 + (character.codePointAt(0) ?? 0)) % 360;
  }

  return `light-dark(oklch(0.5 0.13 ${hash}), oklch(0.78 0.11 ${hash}))`;
};

/** A text of which the matches that fall into it are marked. */
const markMatches = (
  text: string,
  start: number,
  matches: readonly Match[],
  activeMatch: Match | undefined,
): ReactNode => {
  // Matches count from the start of the line, slices from the start of this text, hence each `-
  // start`. For "hello" starting at 10 and a match from 12 to 20, "he" stays plain and "llo" is
  // marked; the rest of the match is marked in the next span. Matches have to come in order and
  // without overlap, as `position` only moves on.
  const parts: ReactNode[] = [];
  let position = start;

  for (const match of matches) {
    const from = Math.max(match.start, start);
    const to = Math.min(match.end, start + text.length);

    // False for matches outside this text and for empty ones, which get no mark.
    if (from < to) {
      parts.push(
        text.slice(position - start, from - start),
        <mark key={from} className={match === activeMatch ? "active" : undefined}>
          {text.slice(from - start, to - start)}
        </mark>,
      );
      position = to;
    }
  }

  return parts.length === 0 ? text : [...parts, text.slice(position - start)];
};

/** A text of a line that looks the same all over. */
type Span = Pick<ComponentProps<"span">, "className" | "style"> & {
  readonly text: string;
  readonly start: number;
};

const getSpans = ({ content }: LogLine, { timestamp, resourceName }: FormattedContent) => {
  const texts: readonly Omit<Span, "start">[] = [
    ...(timestamp ? [{ text: `${timestamp} `, className: "LogTime" }] : []),
    ...(resourceName
      ? [{ text: `${resourceName} `, style: { color: getNameColor(resourceName) } }]
      : []),
    ...(content.includes("\x1b")
      ? Anser.ansiToJson(content, { remove_empty: true }).map((piece) => ({
          text: piece.content,
          style: getStyle(piece),
        }))
      : [{ text: content }]),
  ];
  // Sums up the lengths, with the space after time and name included. After "web " the content
  // starts at 4. Escape sequences are already taken out and do not count.
  let end = 0;

  return texts.map((text): Span => {
    const start = end;
    end += text.text.length;

    return { ...text, start };
  });
};

/** A piece of a long line, and where it stands in the line, in pixels. */
export type LinePart = {
  /**
   * Both count in the text that the spans form together, so whoever cuts the line has to cut that
   * same text. `end` itself is no longer part of the piece.
   */
  readonly start: number;
  readonly end: number;
  readonly left: number;
  readonly top: number;
};

export const LogRow = ({
  line,
  format,
  pattern,
  activeIndex,
  parts,
}: {
  readonly line: LogLine;
  readonly format: LineFormat;
  readonly pattern: RegExp | undefined;
  /** Which of its matches the user is at. */
  readonly activeIndex: number | undefined;
  /** All that is drawn of a long line. */
  readonly parts?: readonly LinePart[] | undefined;
}) => {
  // Kept while line and format are the same objects, so scrolling through a long line does not
  // parse its colours again.
  const spans = useMemo(() => getSpans(line, formatLine(line, format)), [line, format]);
  const matches = useMemo(
    () => (pattern ? findMatchesInLine(line, format, pattern) : []),
    [line, format, pattern],
  );
  const activeMatch = activeIndex === undefined ? undefined : matches[activeIndex];

  const draw = (from: number, to: number) => {
    // Filtering keeps the match objects themselves, which matters because the active one is
    // recognised by identity.
    const matchesHere = matches.filter(({ start, end }) => start < to && end > from);

    // A span from 0 to 1,500 and a piece from 1,000 to 2,000 share the characters from 1,000 to
    // 1,500; slicing past the end does no harm, even with infinity. An empty line yields no span
    // at all, and its row keeps the height that the list gives it.
    return spans
      .filter(({ text, start }) => start < to && start + text.length > from)
      .map(({ text, start, ...look }) => {
        const first = Math.max(start, from);

        return (
          <span key={start} {...look}>
            {markMatches(text.slice(first - start, to - start), first, matchesHere, activeMatch)}
          </span>
        );
      });
  };

  // `data-part-start` is what the selection reads to turn a place in a piece into a place in the
  // line.
  return parts
    ? parts.map(({ start, end, left, top }) => (
        <span key={start} className="part" data-part-start={start} style={{ left, top }}>
          {draw(start, end)}
        </span>
      ))
    : draw(0, Number.POSITIVE_INFINITY);
};

export const logRowStylesheet = asStylesheet({
  id: "terminal/pod-logs/row",
  css: `
.LogTime { color: var(--textColorTertiary) }

.LogList mark {
  background: light-dark(#ffe58a, #6b5a12);
  color: light-dark(black, white);

  &.active { background: ${getBackgroundOfWhite("var(--primary)")}; color: white }
}
`,
});
