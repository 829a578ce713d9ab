/*
 * Builds two injectables for one kind of table: a filter that keeps the items of the namespaces
 * selected for a tab, and a reset that selects all namespaces again. Both ask `isNamespaced` first
 * and leave the list alone where it answers no. They hold no state of their own: the filter reads
 * the selection of the tab, and the reset writes it.
 */
import { computed } from "mobx";
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import {
  allNamespacesSelectedValue,
  areAllNamespacesSelectedInjectionToken,
  type ClusterTab,
  selectedNamespacesForFilteringInjectionToken,
  selectNamespacesForTabInjectionToken,
} from "#kube/namespaces/contracts.ts";
import type { TableKind } from "#ui/components/table/contracts.ts";
import type { ListLifecycle } from "./item-list-bunch.ts";
import { getTokensOfList } from "./list-tokens.ts";

/** Keeps a list to the namespaces that its tab shows, until the search in it is reset. */
export const getNamespaceFilterBunch = <Item, Param extends ClusterTab>({
  id,
  tableId,
  lifecycle,
  getNamespaces,
  isNamespaced = () => true,
}: {
  readonly id: string;
  readonly tableId: TableKind<Item>;
  /** That of one view of the list. */
  readonly lifecycle: ListLifecycle<Param>;
  /** Of none is what belongs to the cluster itself. */
  readonly getNamespaces: (item: Item) => readonly (string | undefined)[];
  readonly isNamespaced?: (di: Di, tab: Param) => MaybePromise<boolean>;
}) => {
  const { contributables } = getTokensOfList<Item, Param>(tableId);

  return getInjectableBunch({
    filter: getInjectable({
      id: id,
      injectionToken: contributables.filterInjectionToken,
      lifecycle,
      instantiate: async (di, tab: Param) => {
        if (!(await isNamespaced(di, tab))) {
          // The token wants a reactive value in any case, so this one stays at `undefined`, which
          // stands for no filter.
          return computed(() => undefined);
        }

        // Both are awaited before the `computed` is made, since MobX tracks only what its function
        // reads synchronously.
        const areAllSelected = await di.inject(areAllNamespacesSelectedInjectionToken, tab);
        const selected = await di.inject(selectedNamespacesForFilteringInjectionToken, tab);

        return computed(() => {
          if (areAllSelected.get()) {
            return undefined;
          }

          // Built once for each change of the selection, not for each item that the predicate is
          // asked about.
          const shown = new Set<string | undefined>(selected.get());

          return (item: Item) => {
            const namespaces = getNamespaces(item);

            // With "a" and "b" selected, an item of ["b", "c"] stays and one of ["c"] goes. An
            // empty array stays whatever is selected.
            return namespaces.length === 0 || namespaces.some((name) => shown.has(name));
          };
        });
      },
    }),
    reset: getInjectable({
      id: `reset-${id}`,
      injectionToken: contributables.onResetFiltersInjectionToken,
      lifecycle,
      instantiate: (di, tab: Param) => async () => {
        if (await isNamespaced(di, tab)) {
          const selectNamespaces = await di.inject(selectNamespacesForTabInjectionToken, tab);

          selectNamespaces([allNamespacesSelectedValue]);
        }
      },
    }),
  });
};
