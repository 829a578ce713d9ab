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
      // In a list there are many of them, which only show that they are buttons when they are of use.
      $backgroundColor={{ normal: "transparent", hover: "grey60" }}
      $color={{ normal: "inherit", hover: "textHighlight" }}
      $style={{ margin: "-2px 0 -2px -6px", fontSize: "inherit", verticalAlign: "baseline" }}
      $onClick={() => selectNamespace(namespace)}
      $tooltip={`Show only ${namespace}`}
    />
  );
};
