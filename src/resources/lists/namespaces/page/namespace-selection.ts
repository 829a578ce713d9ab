/*
 * Turns the namespace selection of a tab into options for a select, and choices into calls that
 * set the selection. The injectables share the lifecycle of a cluster tab and are asynchronous,
 * since they await the contracts for that tab first. What they return is synchronous, and reads
 * the current state whenever it is used.
 */
import { computed } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import {
  allNamespacesInjectionToken,
  allNamespacesSelectedValue,
  areAllNamespacesSelectedInjectionToken,
  clusterTabLifecycle,
  selectedNamespacesForFilteringInjectionToken,
  selectNamespacesForTabInjectionToken,
} from "#kube/namespaces/contracts.ts";
import type { MultiSelectReport } from "#ui/components/select/multi-select.tsx";
import { allSelectedOptionValue, type SelectOption } from "#ui/components/select/options.ts";

type NamespaceOption = SelectOption<string>;

export const namespaceOptionsInjectable = getInjectable({
  id: "namespace-options",
  lifecycle: clusterTabLifecycle,
  // The awaiting is done before the computed is made, as a computed cannot wait and tracks only
  // what it reads synchronously.
  instantiate: async (di, tab) => {
    const namespaces = di.inject(allNamespacesInjectionToken, tab.clusterId);
    const selected = await di.inject(selectedNamespacesForFilteringInjectionToken, tab);
    const areAllSelected = await di.inject(areAllNamespacesSelectedInjectionToken, tab);

    return computed((): readonly NamespaceOption[] => {
      // When all are selected, each option is marked, whether or not its name is in the set.
      // Otherwise, with "a" selected out of "a" and "b", only "a" is marked.
      const isAll = areAllSelected.get();
      const names = new Set(selected.get());

      return [
        { value: allSelectedOptionValue, label: "All namespaces", isSelected: isAll, pinned: true },
        ...namespaces
          .get()
          .map((name) => ({ value: name, label: name, isSelected: isAll || names.has(name) })),
      ];
    });
  },
});

/** Shows one namespace alone. */
export const selectNamespaceInjectable = getInjectable({
  id: "select-namespace",
  lifecycle: clusterTabLifecycle,
  instantiate: async (di, tab) => {
    const selectNamespaces = await di.inject(selectNamespacesForTabInjectionToken, tab);

    return (name: string) => selectNamespaces([name]);
  },
});

export const selectAllNamespacesInjectable = getInjectable({
  id: "select-all-namespaces",
  lifecycle: clusterTabLifecycle,
  instantiate: async (di, tab) => {
    const selectNamespaces = await di.inject(selectNamespacesForTabInjectionToken, tab);

    // Passes the marker for all namespaces and not a list of the present names.
    return () => selectNamespaces([allNamespacesSelectedValue]);
  },
});

export const onSelectedNamespaceChangeInjectable = getInjectable({
  id: "on-selected-namespace-change",
  lifecycle: clusterTabLifecycle,
  instantiate: async (di, tab) => {
    const selectNamespaces = await di.inject(selectNamespacesForTabInjectionToken, tab);
    const areAllSelected = await di.inject(areAllNamespacesSelectedInjectionToken, tab);
    const namespaces = di.inject(allNamespacesInjectionToken, tab.clusterId);

    return (
      selected: readonly NamespaceOption[],
      {
        isSelectAllOption,
        isSelectAction,
        option,
        modifierKeyUsed,
      }: Pick<
        MultiSelectReport<NamespaceOption>,
        "isSelectAllOption" | "isSelectAction" | "option" | "modifierKeyUsed"
      >,
    ) => {
      // This option is not a namespace, so it is translated and must not reach the names below:
      // choosing it selects all, and clearing it selects none.
      if (isSelectAllOption) {
        selectNamespaces(isSelectAction ? [allNamespacesSelectedValue] : []);

        return;
      }

      // Who has looked at all of them picks the one to look at.
      const narrows = areAllSelected.get() && !modifierKeyUsed && namespaces.get().length > 1;
      // With a, b and c all selected, a plain click on b gives b alone, although the select
      // reports the others as still selected. With a modifier key, or with just one namespace, the
      // reported selection is taken as it is.
      const picked = narrows ? [option ?? selected[0]] : selected;

      // Leaves out the undefined that remains when there is neither an option nor a first selected
      // one, which gives an empty selection.
      selectNamespaces(picked.flatMap((some) => (some ? [some.value] : [])));
    };
  },
});
