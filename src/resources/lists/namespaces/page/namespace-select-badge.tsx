import { useInjectDeferAwait } from "#core/container/components/use-sync-inject.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { Badge } from "#ui/components/indicators/badge.tsx";
import { selectNamespaceInjectable } from "./namespace-selection.ts";

/** Names a namespace. A click has the lists of the tab show that one alone. */
export const NamespaceSelectBadge = ({
  namespace,
  clusterId,
  tabId,
}: ClusterTab & { readonly namespace: string }) => {
  const selectNamespace = useInjectDeferAwait(selectNamespaceInjectable, { clusterId, tabId });

  return (
    <Badge
      label={namespace}
      expandable={false}
      $onClick={() => selectNamespace(namespace)}
      $tooltip={`Show only ${namespace}`}
    />
  );
};
