import { sortBy } from "es-toolkit";

/**
 * How well something is named by what the user types, the best first: so exactly, beginning so, with a word that
 * begins so, or otherwise. Any of its names counts.
 */
const getMatchRank = (names: readonly string[], typed: string): number => {
  const wanted = typed.trim().toLowerCase();

  return Math.min(
    ...names.map((name) => {
      const text = name.toLowerCase();

      if (text === wanted) {
        return 0;
      }

      if (text.startsWith(wanted)) {
        return 1;
      }

      return text.split(/[^\p{L}\p{Nd}]+/u).some((word) => word.startsWith(wanted)) ? 2 : 3;
    }),
  );
};

/** Brings what is named best by what the user types to the front. All else keeps its order. */
export const sortByMatch = <Item>(
  items: readonly Item[],
  typed: string,
  getNames: (item: Item) => readonly string[],
): readonly Item[] =>
  typed.trim() === ""
    ? items
    : sortBy(
        items.map((item) => ({ item, rank: getMatchRank(getNames(item), typed) })),
        ["rank"],
      ).map(({ item }) => item);
