import type { Pod } from "#kube/kinds/pod/pod.ts";
import { getPodStatusText } from "#kube/kinds/pod/pod-status-text.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import {
  type DetailItemColumn,
  DetailItemKubeObjectTable,
} from "#resources/details/page/detail-item-table.tsx";
import { StatusText } from "#resources/lists/page/status-text.tsx";
import { NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";

const getReadyText = (pod: Pod) => {
  const names = new Set(pod.getContainers().map(({ name }) => name));
  const running = pod.getRunningContainers().filter(({ name }) => names.has(name));

  return `${running.length} / ${names.size}`;
};

const columns: readonly DetailItemColumn<Pod>[] = [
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
export const PodsTable = ({ pods, ...tab }: ClusterTab & { readonly pods: readonly Pod[] }) =>
  pods.length === 0 ? (
    <NoItemsDetailItem $color="textMuted">No pods</NoItemsDetailItem>
  ) : (
    <DetailItemKubeObjectTable objects={pods} columns={columns} {...tab} />
  );
