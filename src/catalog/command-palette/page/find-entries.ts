import { sortBy } from "es-toolkit";
import { applySearchFilter } from "#core/utilities/texts/search.ts";
import type { PaletteEntry } from "../contracts.ts";

type Texts = Pick<PaletteEntry, "title" | "detail" | "aliases">;

/** The entries with all words that are typed. First what is named exactly so: "po" are pods, and no ports. */
export const findEntries = <Entry extends Texts>(
  entries: readonly Entry[],
  typed: string,
): readonly Entry[] => {
  const searchText = typed.trim().toLowerCase();

  const rankOf = ({ title, aliases = [] }: Entry) => {
    const names = [title, ...aliases].map((name) => name.toLowerCase());

    if (names.includes(searchText)) {
      return 0;
    }

    return names.some((name) => name.startsWith(searchText)) ? 1 : 2;
  };

  return searchText === ""
    ? entries
    : sortBy(
        applySearchFilter({
          items: entries,
          searchText,
          searchFilters: [({ title, detail, aliases = [] }) => [title, detail, ...aliases]],
        }),
        [rankOf],
      );
};
