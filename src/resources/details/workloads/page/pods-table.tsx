import { useMemo } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { eventStoreInjectionToken } from "#kube/kinds/event/event.ts";
import type { Pod } from "#kube/kinds/pod/pod.ts";
import { getPodStatusText } from "#kube/kinds/pod/pod-status-text.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import {
  type DetailItemColumn,
  DetailItemKubeObjectTable,
} from "#resources/details/page/detail-item-table.tsx";
import { useCurrentStores } from "#resources/lists/page/cluster-page.tsx";
import { StatusText } from "#resources/lists/page/status-text.tsx";
import {
  KubeObjectStatusHeadingIcon,
  KubeObjectStatusIcon,
} from "#resources/object-status/page/status-icon.tsx";
import { NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";

const getReadyText = (pod: Pod) => {
  const names = new Set(pod.getContainers().map(({ name }) => name));
  const running = pod.getRunningContainers().filter(({ name }) => names.has(name));

  return `${running.length} / ${names.size}`;
};

const getColumns = (tab: ClusterTab): readonly DetailItemColumn<Pod>[] => [
  {
    id: "warning",
    header: KubeObjectStatusHeadingIcon,
    size: 36,
    enableResizing: false,
    renderValue: (pod) => <KubeObjectStatusIcon object={pod} {...tab} />,
  },
  { id: "node", header: "Node", size: 110, renderValue: (pod) => pod.getNodeName() },
  { id: "namespace", header: "Namespace", size: 110, renderValue: (pod) => pod.getNs() },
  { id: "ready", header: "Ready", size: 70, renderValue: getReadyText },
  {
    id: "status",
    header: "Status",
    size: 100,
    renderValue: (pod) => <StatusText status={getPodStatusText(pod)} />,
    getSortValue: getPodStatusText,
  },
];

/** The pods that belong to an object. */
export const PodsTable = ({
  pods,
  clusterId,
  tabId,
}: ClusterTab & { readonly pods: readonly Pod[] }) => {
  const tab = { clusterId, tabId };
  const columns = useMemo(() => getColumns({ clusterId, tabId }), [clusterId, tabId]);
  const events = useInject(eventStoreInjectionToken, { clusterId });

  // The warnings are read from them.
  useCurrentStores(
    clusterId,
    useMemo(() => [events], [events]),
  );

  return pods.length === 0 ? (
    <NoItemsDetailItem $color="textMuted">No pods</NoItemsDetailItem>
  ) : (
    <DetailItemKubeObjectTable objects={pods} columns={columns} {...tab} />
  );
};
