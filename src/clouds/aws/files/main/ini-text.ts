import { isEqual } from "es-toolkit";
import type { RawSections } from "./contracts.ts";

/** A setting with the lines nested in it, or one other line. */
type Item = {
  readonly lines: string[];
  readonly indentation: number;
  readonly header?: string | undefined;
  readonly key?: string | undefined;
};

type Section = {
  /** Nothing for what stands before the first header. */
  readonly header: string | undefined;
  /** Comments right above the header. */
  readonly heading: readonly Item[];
  /** From the header to the last setting, with what is noted there. */
  readonly items: readonly Item[];
  /** Up to the heading of the next section. */
  readonly gap: readonly Item[];
};

const isNote = (line: string) => /^\s*(?:[#;]|$)/.test(line);
const isBlank = (line: string | undefined) => !line?.trim();
const isBlankItem = ({ lines }: Item) => isBlank(lines[0]);
const linesOf = (items: readonly Item[]) => items.flatMap(({ lines }) => lines);

const readItems = (lines: readonly string[]): readonly Item[] => {
  const items: Item[] = [];

  for (const line of lines) {
    const indentation = line.search(/\S/);
    const index = items.findLastIndex(({ key, header }) => key ?? header);
    const above = items[index];

    if (!isNote(line) && above?.key && indentation > above.indentation) {
      above.lines.push(...linesOf(items.splice(index + 1)), line);
    } else {
      const [, header, key] = (!isNote(line) && /^\s*(?:\[([^\]]+)\]|([^=]+)=)/.exec(line)) || [];
      items.push({ lines: [line], indentation, header, key: key?.trim() });
    }
  }

  return items;
};

const readSections = (text: string): readonly Section[] => {
  const items = readItems(text.replace(/\r?\n$/, "").split(/\r?\n/));
  const sections: Section[] = [];
  let heading: readonly Item[] = [];

  for (let start = 0; start < items.length; ) {
    const next = items.findIndex(({ header }, index) => header && index > start);
    const end = next < 0 ? items.length : next;
    const own = items.slice(start, end);

    const notes = own.splice(own.findLastIndex(({ key, header }) => key ?? header) + 1);
    const nextHeading = next < 0 ? [] : notes.splice(notes.findLastIndex(isBlankItem) + 1);
    const firstBlank = notes.findIndex(isBlankItem);
    const gap = firstBlank < 0 ? [] : notes.splice(firstBlank);

    sections.push({ header: items[start]?.header, heading, items: [...own, ...notes], gap });
    heading = nextHeading;
    start = end;
  }

  return sections;
};

const readValue = ([first = "", ...nested]: readonly string[]) =>
  [first.slice(first.indexOf("=") + 1).trim(), ...nested].join("\n");

const toRaw = (sections: readonly Section[]): RawSections => {
  const raw: RawSections = new Map();

  for (const { header, items } of sections) {
    if (header !== undefined) {
      const settings = items.flatMap(({ key, lines }) =>
        key ? [[key, readValue(lines)] as const] : [],
      );
      raw.set(header, new Map([...(raw.get(header) ?? []), ...settings]));
    }
  }

  return raw;
};

/** Reads what the tools of AWS read from the text of one of their files. */
export const readIniText = (text: string): RawSections => toRaw(readSections(text));

const checkLine = (line: string) => {
  if (/[\r\n]/.test(line)) {
    throw new Error("A line break can't stand in a setting of AWS");
  }

  return line;
};

const writeSetting = ([key, value]: readonly [string, string]) => checkLine(`${key} = ${value}`);

const writeHeader = (header: string) => {
  if (header.includes("]")) {
    throw new Error(`"${header}" can't be the header of a section`);
  }

  return checkLine(`[${header}]`);
};

const changeSettings = (
  items: readonly Item[],
  existing: ReadonlyMap<string, string>,
  wanted: ReadonlyMap<string, string>,
) => [
  ...items.flatMap(({ key, lines }) => {
    const value = key === undefined ? undefined : wanted.get(key);

    if (key === undefined || value === existing.get(key)) {
      return lines;
    }

    return value === undefined ? [] : writeSetting([key, value]);
  }),
  ...Array.from(wanted)
    .filter(([key]) => !existing.has(key))
    .map(writeSetting),
];

/** Finds the sections that only got another header, by the new one. */
const findMoved = (existing: RawSections, wanted: RawSections) => {
  const gone = Array.from(existing).filter(([header]) => !wanted.has(header));
  const moved = new Map<string, string>();

  for (const [header, settings] of wanted) {
    const index = existing.has(header) ? -1 : gone.findIndex((each) => isEqual(each[1], settings));

    for (const [oldHeader] of index < 0 ? [] : gone.splice(index, 1)) {
      moved.set(oldHeader, header);
    }
  }

  return moved;
};

/**
 * Makes a text say what is wanted. All lines that have no part in it stay: comments, blank lines, and what
 * only the tools of AWS understand. New sections come last. One that only got another header takes its
 * lines along. Throws for what can't be written.
 */
export const changeIniText = (text: string, wanted: RawSections): string => {
  const sections = text ? readSections(text) : [];
  const existing = toRaw(sections);
  const moved = findMoved(existing, wanted);
  const movedLines = new Map<string, readonly string[]>();
  const lines: string[] = [];
  let isLastRemoved = false;

  for (const { header = "", heading, items, gap } of sections) {
    const newHeader = moved.get(header);
    const settings = existing.get(header);
    const isRemoved = settings !== undefined && !wanted.has(header);

    if (newHeader === undefined) {
      const kept = settings
        ? changeSettings(items, settings, wanted.get(header) ?? new Map())
        : linesOf(items);
      lines.push(...linesOf(heading), ...(isRemoved ? [] : kept));
    } else {
      const [headerLine = "", ...rest] = linesOf(items);
      const newLine = headerLine.replace(/\[[^\]]+\]/, () => writeHeader(newHeader));
      movedLines.set(newHeader, [...linesOf(heading), newLine, ...rest]);
    }

    // What stood between two sections remains there once.
    lines.push(...linesOf(gap.slice(isRemoved && isBlank(lines.at(-1)) ? 1 : 0)));
    isLastRemoved = isRemoved;
  }

  if (isLastRemoved && isBlank(lines.at(-1))) {
    lines.pop();
  }

  for (const [header, settings] of wanted) {
    if (!existing.has(header)) {
      lines.push(
        ...(isBlank(lines.at(-1)) ? [] : [""]),
        ...(movedLines.get(header) ?? [writeHeader(header), ...Array.from(settings, writeSetting)]),
      );
    }
  }

  const lineBreak = text.includes("\r\n") ? "\r\n" : "\n";
  const isOpen = text !== "" && !text.endsWith("\n");

  return lines.join(lineBreak) + (isOpen || lines.length === 0 ? "" : lineBreak);
};
