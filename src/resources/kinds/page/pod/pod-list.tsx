/*
 * Builds the list of pods and the page that shows it. The page isn't tied to the list: it renders
 * whichever registered competitor has the lowest order number, and the list enters that contest
 * itself with number 10. Another feature can thus replace the list by registering a lower number,
 * without changes here. The exports at the end pass on the ids and tokens of the bunch.
 */
import { sortBy } from "es-toolkit";
import { observer } from "mobx-react";
import type { ComponentType } from "react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, provide } from "#core/container/injectable.ts";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { type Pod, podKindBunch } from "#kube/kinds/pod/pod.ts";
import { countRestarts, getPodStatusText } from "#kube/kinds/pod/pod-status-text.ts";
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
import {
  type KubernetesResourcePageProps,
  kubernetesResourceComponentInjectionToken,
} from "#resources/tabs/contracts.ts";
import { ContainerBricks, getReadyText } from "./container-bricks.tsx";

/**
 * With hasAllColumns set, the common columns such as name, namespace and age are listed here by
 * hand, which lets them be placed and sized.
 */
const list = getKindList(podKindBunch, {
  hasAllColumns: true,
  hasWarnings: true,
  columns: [
    nameColumn,
    { ...namespaceColumn, size: 130 },
    {
      id: "containers",
      header: "Containers",
      size: 100,
      // Bricks are for the eye, while the raw content beside them is a text such as "1/2".
      content: (pod) => <ContainerBricks pod={pod} />,
      rawContent: getReadyText,
      // Sorts by the number of containers, not by how many are ready: "0/3" ranks above "2/2".
      sortingCallback: (pod) => pod.getContainers().length,
    },
    getStatusColumn(getPodStatusText, { size: 140 }),
    ["Restarts", 80, countRestarts],
    { ...ageColumn, size: 65 },
    getReferenceColumn("Node", 110, (pod: Pod) => {
      const name = pod.getNodeName();

      // A pod without a node has nothing to link to.
      return name ? { apiVersion: "v1", kind: "Node", name } : undefined;
    }),
    ownersColumn,
    { ...toListColumn<Pod>(["QoS", 90, (pod) => pod.getQosClass()]), id: "qos" },
    ["IP", 105, (pod) => pod.getIPs()],
  ],
});

/** The pods of a cluster: `<PodList clusterId={clusterId} resource="/api/pods" tabId={tabId} />` */
export const PodList = list.Page;

/** What takes the place of the list, which has the order number 10: the lowest is shown. */
export const podListCompetitionInjectionToken = getInjectionToken2<
  () => {
    /**
     * Numbers above 10 lose to the built-in list as long as that is registered.
     */
    readonly orderNumber: number;
    readonly Component: ComponentType<KubernetesResourcePageProps>;
  }
>({ id: "pod-list-competition", cardinality: "zero-or-many" })();

/**
 * An observer, so that the page switches when a competitor is added or removed while it is shown.
 */
const WinningList = observer((props: KubernetesResourcePageProps) => {
  const competitors = useInject(computedInjectManyInjectionToken)(podListCompetitionInjectionToken);
  // Sorts in ascending order and takes the first. With 20, 10 and 5 registered, 5 wins.
  const [winner] = sortBy(competitors.get(), ["orderNumber"]);

  // With no competitor at all, winner is undefined and nothing is rendered.
  return winner && <winner.Component {...props} />;
});

/**
 * Keeps all that the list brings and adds two registrations. Both are needed: without the
 * competitor the page would have no list to fall back on.
 */
export const podBunch = getInjectableBunch({
  ...list,
  competitor: provide(podListCompetitionInjectionToken, () => ({
    orderNumber: 10,
    Component: PodList,
  })),
  page: getInjectable({
    id: "page-of-pods",
    injectionToken: kubernetesResourceComponentInjectionToken.for("/api/pods"),
    // Registers the contest, not PodList itself, or else competitors would never be looked at.
    instantiate: () => WinningList,
  }),
});

/**
 * Both names for the kind hold the same value.
 */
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
