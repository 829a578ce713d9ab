import { sortByMatch } from "#core/utilities/texts/match-order.ts";
import { applySearchFilter } from "#core/utilities/texts/search.ts";
import type { PaletteEntry } from "../contracts.ts";

type Texts = Pick<PaletteEntry, "title" | "detail" | "aliases">;

/** The entries with all words that are typed, the best named first: "po" are pods, and no ports. */
export const findEntries = <Entry extends Texts>(
  entries: readonly Entry[],
  typed: string,
): readonly Entry[] =>
  sortByMatch(
    applySearchFilter({
      items: entries,
      searchText: typed.trim(),
      searchFilters: [({ title, detail, aliases = [] }) => [title, detail, ...aliases]],
    }),
    typed,
    ({ title, aliases = [] }) => [title, ...aliases],
  );
