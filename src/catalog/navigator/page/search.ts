import { computed, observable, runInAction } from "mobx";
import { entityContextualDisplayNameInjectionToken } from "#catalog/entities/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { applySearchFilter } from "#core/utilities/texts/search.ts";
import type { NavigatorNode } from "../contracts.ts";
import { navigatorTreeInjectable } from "./tree.ts";

/**
 * The search by what the user types while the focus is in the tree. It finds the rows that have it in their
 * names.
 */
export const navigatorSearchInjectable = make("navigator-search", (di) => {
  const tree = di.inject(navigatorTreeInjectable);
  const getName = di.inject(entityContextualDisplayNameInjectionToken);
  const text = observable.box("");

  const matches = computed((): readonly NavigatorNode[] =>
    text.get().trim() === ""
      ? []
      : applySearchFilter({
          items: tree.visibleNodes,
          searchText: text.get(),
          searchFilters: [({ value }) => getName(value)],
        }),
  );
  const matchingIds = computed(() => new Set(matches.get().map(({ id }) => id)));

  /** The first match from the row that the user is at, or the first of all. */
  const focusFrom = (rowIndex: number) => {
    const found = matches.get().find((match) => match.rowIndex >= rowIndex) ?? matches.get()[0];
    tree.focus(found?.id);
  };

  const currentRow = () => Math.max(0, tree.indexOf(tree.focusedId));

  return {
    text: computed(() => text.get()),
    matches,
    isMatch: (id: string): boolean => matchingIds.get().has(id),
    search: (searched: string) =>
      runInAction(() => {
        text.set(searched);
        focusFrom(currentRow());
      }),
    goToNext: () => focusFrom(currentRow() + 1),
    goToPrevious: () => {
      const before = matches.get().findLast(({ rowIndex }) => rowIndex < currentRow());
      tree.focus((before ?? matches.get().at(-1))?.id);
    },
    end: () => runInAction(() => text.set("")),
  };
});
