import { type Pod, podKindBunch } from "#kube/kinds/pod/pod.ts";
import { getPodStatusText } from "#kube/kinds/pod/pod-status-text.ts";
import {
  ageColumn,
  nameColumn,
  namespaceColumn,
  ownersColumn,
} from "#resources/lists/page/common-columns.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { kubeListScopeLifecycle } from "#resources/lists/page/kube-lists.ts";
import { getReferenceColumn } from "#resources/lists/page/reference-links.tsx";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";
import { toListColumn } from "#resources/lists/page/value-columns.tsx";
import { ContainerBricks, getReadyText } from "./container-bricks.tsx";

export const podBunch = getKindList(podKindBunch, {
  hasAllColumns: true,
  hasWarnings: true,
  columns: [
    nameColumn,
    { ...namespaceColumn, size: 130 },
    {
      id: "containers",
      header: "Containers",
      size: 100,
      content: (pod) => <ContainerBricks pod={pod} />,
      rawContent: getReadyText,
      sortingCallback: (pod) => pod.getContainers().length,
    },
    getStatusColumn(getPodStatusText, { size: 140 }),
    ["Restarts", 80, (pod) => pod.getRestartsCount()],
    { ...ageColumn, size: 65 },
    getReferenceColumn("Node", 110, (pod: Pod) => {
      const name = pod.getNodeName();

      return name ? { apiVersion: "v1", kind: "Node", name } : undefined;
    }),
    ownersColumn,
    { ...toListColumn<Pod>(["QoS", 90, (pod) => pod.getQosClass()]), id: "qos" },
    ["IP", 105, (pod) => pod.getIPs()],
  ],
});

export const {
  kind: podTableId,
  kind: podsTableKind,
  columnInjectionToken: podListColumnInjectionToken,
  showTabBunch: showPodsTabBunch,
  showTabInjectionToken: showPodsTabInjectionToken,
  navigationTargetKind: podsNavigationTargetKind,
  navigateToInjectionToken: navigateToPodsInjectionToken,
} = podBunch;

export const podListScopeLifecycle = kubeListScopeLifecycle;
