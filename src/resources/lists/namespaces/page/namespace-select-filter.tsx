/*
 * Connects the multi-select of the toolbar to the namespaces of one tab. It keeps no selection of
 * its own: the value is derived from the flags on the injected options, and changes go to an
 * injected handler.
 */
import { observer } from "mobx-react";
import {
  useInjectAsReactive,
  useInjectDeferAwait,
} from "#core/container/components/use-sync-inject.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { ToolbarMultiSelect } from "#ui/components/toolbar/toolbar-selects.tsx";
import {
  namespaceOptionsInjectable,
  onSelectedNamespaceChangeInjectable,
} from "./namespace-selection.ts";

/** Selects the namespaces that the lists of a tab show. */
export const NamespaceSelectFilter = observer(({ clusterId, tabId }: ClusterTab) => {
  const tab = { clusterId, tabId };
  // Undefined until the promise of the options has resolved; the select is disabled and empty for
  // that time.
  const options = useInjectAsReactive(namespaceOptionsInjectable, tab).get()?.get();
  const change = useInjectDeferAwait(onSelectedNamespaceChangeInjectable, tab);

  return (
    <ToolbarMultiSelect
      id="namespace-select-filter"
      aria-label="Namespaces"
      placeholder="Select Namespace"
      isDisabled={!options}
      options={options ?? []}
      value={options?.filter(({ isSelected }) => isSelected).map(({ value }) => value)}
      onChange={change}
    />
  );
});
