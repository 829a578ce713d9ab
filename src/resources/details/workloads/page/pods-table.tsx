/*
 * Lists the pods of an object in a table whose columns are partly fixed here and partly
 * contributed. Both kinds are put in order together, the column that would be the same in every
 * row is dropped, and the rest are turned into the form that the table takes. The event store is
 * handed to `useCurrentStores` alongside, because the warnings column depends on events.
 */
import { observer } from "mobx-react";
import { useMemo } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { orderByOrderNumber } from "#core/utilities/contributions/order.ts";
import { eventStoreInjectionToken } from "#kube/kinds/event/event.ts";
import type { Pod } from "#kube/kinds/pod/pod.ts";
import { getPodStatusText } from "#kube/kinds/pod/pod-status-text.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import {
  nodePodDetailsListColumnInjectionToken,
  sharedPodDetailsListColumnInjectionToken,
} from "#resources/details/items/contracts.ts";
import { podDetailsListComponentInjectionToken } from "#resources/details/items/replaceable-views.ts";
import { DetailItemKubeObjectTable } from "#resources/details/page/detail-item-table.tsx";
import { replaceable } from "#resources/details/page/replaceable.tsx";
import { useCurrentStores } from "#resources/lists/page/cluster-page.tsx";
import { warningsColumn } from "#resources/lists/page/common-columns.tsx";
import type { ListColumn } from "#resources/lists/page/list-columns.ts";
import { StatusText } from "#resources/lists/page/status-text.tsx";
import { NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";

/**
 * Running containers count only if they are among the pod's regular ones, so a running init or
 * ephemeral container cannot raise the first number. With two containers of which one runs, the
 * text is "1 / 2".
 */
const getReadyText = (pod: Pod) => {
  const names = new Set(pod.getContainers().map(({ name }) => name));
  const running = pod.getRunningContainers().filter(({ name }) => names.has(name));

  return `${running.length} / ${names.size}`;
};

/**
 * The order numbers place these columns among the contributed ones, as both are sorted in one
 * list. The ids matter too: "node" and "namespace" are compared with `knownId` below.
 */
const ownColumns: readonly ListColumn<Pod>[] = [
  warningsColumn,
  {
    id: "node",
    orderNumber: 20,
    header: "Node",
    size: 110,
    content: (pod) => pod.getNodeName(),
  },
  {
    id: "namespace",
    orderNumber: 30,
    header: "Namespace",
    size: 96,
    content: (pod) => pod.getNs(),
  },
  { id: "ready", orderNumber: 40, header: "Ready", size: 64, content: getReadyText },
  {
    id: "status",
    orderNumber: 70,
    header: "Status",
    size: 110,
    // The cell is an element, which has no useful order, so sorting uses the plain text that the
    // element shows.
    content: (pod) => <StatusText status={getPodStatusText(pod)} />,
    sortingCallback: getPodStatusText,
  },
];

type PodsTableProps = ClusterTab & {
  /**
   * An empty list is allowed and gives a note in place of the table.
   */
  readonly pods: readonly Pod[];
  /** Where others add columns to this list. */
  readonly columnInjectionToken?: typeof sharedPodDetailsListColumnInjectionToken;
};

/** The pods that belong to an object. */
export const PodsTable = replaceable<PodsTableProps>(
  podDetailsListComponentInjectionToken,
  observer(
    ({
      pods,
      columnInjectionToken = sharedPodDetailsListColumnInjectionToken,
      clusterId,
      tabId,
    }) => {
      // Kept the same between renders while both ids stay the same, because the columns below are
      // memoized on it and a new object each time would rebuild them.
      const tab = useMemo(() => ({ clusterId, tabId }), [clusterId, tabId]);
      const contributed = useInject(computedInjectManyInjectionToken)(
        columnInjectionToken,
        tab,
      ).get();
      // All pods have this one in common.
      const knownId =
        columnInjectionToken === nodePodDetailsListColumnInjectionToken ? "node" : "namespace";
      // The filter runs after merging, so a contributed column with the id in `knownId` is dropped
      // as well. For the pods of a node that is "node"; with the default token it is "namespace",
      // and the node stays.
      const columns = useMemo(
        () =>
          orderByOrderNumber([...ownColumns, ...contributed])
            .filter(({ id }) => id !== knownId)
            .map(({ content, sortingCallback, ...column }) => ({
              ...column,
              // Passes the tab on for contributed columns that need it; the four columns written
              // out above take just the pod. The cast is for the type checker and changes nothing
              // at run time.
              renderValue: (pod: Pod) => content(pod, tab as never),
              getSortValue: sortingCallback,
            })),
        [contributed, knownId, tab],
      );
      const events = useInject(eventStoreInjectionToken, { clusterId });

      // The warnings are read from them.
      useCurrentStores(
        clusterId,
        useMemo(() => [events], [events]),
      );

      // The choice comes after all hooks, which React needs to be called in the same order whether
      // or not there are pods.
      return pods.length === 0 ? (
        <NoItemsDetailItem>No pods</NoItemsDetailItem>
      ) : (
        <DetailItemKubeObjectTable objects={pods} columns={columns} {...tab} />
      );
    },
  ),
);
