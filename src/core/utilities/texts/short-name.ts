const graphemes = new Intl.Segmenter(undefined, { granularity: "grapheme" });

/** The first letters as a reader sees them: a flag or an accented letter is one. */
const firstLetters = (text: string, count: number) =>
  Array.from(graphemes.segment(text), ({ segment }) => segment)
    .slice(0, count)
    .join("");

const partsOf = (name: string) =>
  [/\s+/, /[-_:]+/, /@+/]
    .map((separators) => name.split(separators))
    .find((parts) => parts.length > 1) ?? [name];

/** The initials that stand for a name without an icon: "dev-east-1" has "de1", "production" has "pr". */
export const computeDefaultShortName = (name: string, words = 3): string => {
  const parts = partsOf(name.replace(/[`()<>{}[\]/]/g, " ").trim())
    .slice(0, words)
    .filter((part) => part !== "");

  return parts.map((part) => firstLetters(part, parts.length === 1 ? 2 : 1)).join("");
};
