import { isEqual } from "es-toolkit";
import type { RawSections } from "./contracts.ts";

/** A setting with the lines nested in it, or one other line. All lines keep their breaks. */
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
  /** From the header to the last setting. */
  readonly items: readonly Item[];
  /** Comments right below the last setting. */
  readonly notes: readonly Item[];
  /** Up to the heading of the next section. */
  readonly gap: readonly Item[];
};

const isNote = (line = "") => /^\s*(?:[#;]|$)/.test(line);
const isBlank = (line: string | undefined) => !line?.trim();
const isBlankItem = ({ lines }: Item) => isBlank(lines[0]);
const isContent = ({ lines }: Item) => !isNote(lines[0]);
const splitLines = (text: string) => text.match(/[^\n]*\n|[^\n]+/g) ?? [];
const linesOf = (items: readonly Item[]) => items.flatMap(({ lines }) => lines);

/** `profile "two words"` and `profile  work` say the same as with one blank and no quotes. */
const readHeader = (header: string) => header.replace(/^profile\s+(["']?)(.+)\1$/, "profile $2");

const readItems = (text: string): readonly Item[] => {
  const items: Item[] = [];
  /** The last that is no note. */
  let content = -1;

  for (const line of splitLines(text)) {
    const indentation = line.search(/\S/);
    const above = items[content];

    if (isNote(line)) {
      items.push({ lines: [line], indentation });
    } else if (above?.key && indentation > above.indentation) {
      above.lines.push(...linesOf(items.splice(content + 1)), line);
    } else {
      const [, header, key] = /^\s*(?:\[([^\]]+)\]|([^=:]+)[=:])/.exec(line) ?? [];
      content =
        items.push({
          lines: [line],
          indentation,
          header: header && readHeader(header),
          key: key?.trim(),
        }) - 1;
    }
  }

  return items;
};

const readSections = (text: string): readonly Section[] => {
  const items = readItems(text);
  const sections: Section[] = [];
  let heading: readonly Item[] = [];

  for (let start = 0; start < items.length; ) {
    const next = items.findIndex(({ header }, index) => header && index > start);
    const end = next < 0 ? items.length : next;
    const own = items.slice(start, end);

    const notes = own.splice(own.findLastIndex(isContent) + 1);
    const nextHeading = next < 0 ? [] : notes.splice(notes.findLastIndex(isBlankItem) + 1);
    const firstBlank = notes.findIndex(isBlankItem);
    const gap = firstBlank < 0 ? [] : notes.splice(firstBlank);

    sections.push({ header: items[start]?.header, heading, items: own, notes, gap });
    heading = nextHeading;
    start = end;
  }

  return sections;
};

const readValue = (lines: readonly string[]) => {
  const [first = "", ...nested] = lines.map((line) => line.replace(/\r?\n$/, ""));

  return [first.slice(first.search(/[=:]/) + 1).trim(), ...nested].join("\n");
};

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

  return checkLine(`[${header.replace(/^profile (.*\s.*)$/, 'profile "$1"')}]`);
};

const endLines = (lines: readonly string[], text: string) => {
  const lineBreak = text.match(/\r?\n/)?.[0] ?? "\n";

  return lines.map((line) => (line.endsWith("\n") ? line : line + lineBreak));
};

const append = (text: string, added: readonly string[]) => {
  const lines = endLines(splitLines(text), text);

  return [...lines, ...endLines([...(isBlank(lines.at(-1)) ? [] : [""]), ...added], text)].join("");
};

/** Leaves the comments around a section unless they go with it. What stood between two sections remains there once. */
const takeOut = (text: string, taken: string, { withComments }: { withComments: boolean }) => {
  const lines: string[] = [];
  let isLast = false;

  for (const { header, heading, items, notes, gap } of readSections(text)) {
    isLast = header === taken;
    const comments = isLast && withComments ? [] : [heading, notes];
    lines.push(...linesOf(isLast ? comments.flat() : [...heading, ...items, ...notes]));
    lines.push(...linesOf(gap.slice(isLast && isBlank(lines.at(-1)) ? 1 : 0)));
  }

  return (isLast && isBlank(lines.at(-1)) ? lines.slice(0, -1) : lines).join("");
};

/** One that stands several times is moved as often. */
const move = (text: string, from: string, to: string) => {
  const moved = readSections(text).filter(({ header }) => header === from);

  return append(
    takeOut(text, from, { withComments: true }),
    moved.flatMap(({ heading, items: [first, ...items], notes }) => [
      ...linesOf(heading),
      (first?.lines[0] ?? "").replace(/\[[^\]]+\]/, () => writeHeader(to)),
      ...linesOf([...items, ...notes]),
    ]),
  );
};

const changeSettings = (text: string, header: string, settings: ReadonlyMap<string, string>) => {
  const sections = readSections(text);
  const existing = toRaw(sections).get(header) ?? new Map<string, string>();
  const last = sections.findLast((section) => section.header === header);

  const added = Array.from(settings)
    .filter(([key]) => !existing.has(key))
    .map(writeSetting);

  const changeItem = ({ key, lines }: Item) => {
    const value = settings.get(key ?? "");

    if (key === undefined || value === existing.get(key)) {
      return lines;
    }

    const [lineBreak = ""] = lines.at(-1)?.match(/\r?\n$/) ?? [];

    return value === undefined ? [] : [writeSetting([key, value]) + lineBreak];
  };

  return last
    ? sections
        .flatMap((section) => {
          const { heading, items, notes, gap } = section;
          const own = section.header === header ? items.flatMap(changeItem) : linesOf(items);
          const lines = [...linesOf(heading), ...own, ...linesOf(notes)];

          return [
            ...(section === last && added.length ? endLines([...lines, ...added], text) : lines),
            ...linesOf(gap),
          ];
        })
        .join("")
    : append(text, [writeHeader(header), ...added]);
};

/**
 * Changes the sections of a text. All lines that have no part in that stay as they are, byte for byte: comments, blank
 * lines, and what only the tools of AWS understand. New sections come last, and so does one that gets another header,
 * with all its lines. Throws for what can't be written.
 */
export const changeIniText = (text: string, change: (sections: RawSections) => unknown): string => {
  const existing = readIniText(text);
  const sections = readIniText(text);
  const own = Array.from(sections);
  change(sections);
  let changed = text;

  for (const [header, settings] of own) {
    const [newHeader] = Array.from(sections).find(([, each]) => each === settings) ?? [];

    if (newHeader !== undefined && newHeader !== header) {
      changed = move(changed, header, newHeader);
      existing.set(newHeader, existing.get(header) ?? new Map());
    } else if (!sections.has(header)) {
      changed = takeOut(changed, header, { withComments: false });
    }
  }

  for (const [header, settings] of sections) {
    if (!isEqual(existing.get(header), settings)) {
      changed = changeSettings(changed, header, settings);
    }
  }

  return changed;
};
