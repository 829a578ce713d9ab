/*
 * Turns the warning events of a cluster into a table with one row for each object concerned, and
 * shows it as a part of the overview. An injectable derives the rows and the states of loading
 * from the event store, and leaves out warnings about pods that have recovered or gone. The table
 * and the component around it both read from that injectable: the component first rules out
 * missing rights, failure and loading, then picks between a note that there are no issues and the
 * list. The last injectable names the event store as one that the overview needs.
 */
import { computed } from "mobx";
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import {
  useInjectAsReactive,
  useInjectDeferAwait,
} from "#core/container/components/use-sync-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { eventStoreInjectionToken, type KubeEvent } from "#kube/kinds/event/event.ts";
import { podStoreInjectionToken } from "#kube/kinds/pod/pod.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { apiManagerInjectionToken, errorsOfStoreInjectionToken } from "#kube/stores/contracts.ts";
import {
  selfLinkOfKubeObjectInDetailsPanelInjectionToken,
  toggleKubeObjectDetailsPanelInjectionToken,
} from "#resources/details/contracts.ts";
import { kubeListViewDependentStoreInjectionToken } from "#resources/lists/page/cluster-page.tsx";
import { saveActiveElementInjectable } from "#resources/lists/page/focus-after-details.ts";
import { getItemListBunch } from "#resources/lists/page/item-list-bunch.ts";
import { ItemListLayoutV2 } from "#resources/lists/page/item-list-layout.tsx";
import { kubeListScopeLifecycle } from "#resources/lists/page/kube-lists.ts";
import { LoadFailure, NothingFoundSoFar } from "#resources/lists/page/load-failure.tsx";
import { toListColumn } from "#resources/lists/page/value-columns.tsx";
import { CheckIcon, WarningIcon } from "#ui/components/icons/named-icons.tsx";
import { InfoPanel } from "#ui/components/indicators/notice.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { ReactiveDuration } from "#ui/components/texts/dates.tsx";
import { Div, Span } from "#ui/elements/elements.ts";
import {
  type ClusterIssueRow,
  clusterIssuesTableKind,
  clusterOverviewPartInjectionToken,
} from "../contracts.ts";

/**
 * Falls back from the last time of the event to its creation, and then to an empty string, which
 * sorts behind every real time as the latest come first.
 */
const getTime = (event: KubeEvent) =>
  event.getLastTimestamp() ?? event.metadata.creationTimestamp ?? "";

/** The latest warning about each object of a cluster, the latest of all first. */
export const clusterWarningsInjectable = getInjectable({
  id: "cluster-warnings",
  lifecycle: kubeListScopeLifecycle,
  // Takes the stores once and hands out computed values, so that observers follow the stores
  // without another injection.
  instantiate: async (di, { clusterId }: ClusterTab) => {
    const eventStore = await di.inject(eventStoreInjectionToken, { clusterId });
    const podStore = await di.inject(podStoreInjectionToken, { clusterId });
    const getErrors = di.inject(errorsOfStoreInjectionToken, clusterId);
    const apiManager = await di.inject(apiManagerInjectionToken, { clusterId });

    /** Most warnings are about pods, and most of these soon run, or make room for others. */
    const isOver = ({ involvedObject: { kind, name = "", namespace } }: KubeEvent) =>
      kind === "Pod" &&
      podStore.isComplete &&
      !(podStore.getByName(name, namespace)?.hasIssues() ?? false);

    // A pod that a complete store doesn't hold is gone, and its warnings are dropped like those of
    // a pod without issues. Until the pod store is complete, a pod that isn't found may just not
    // have come yet, so all warnings about pods stay. Times are compared as text, which suits ISO
    // timestamps of one form: "T10:00:00Z" comes after "T09:59:00Z" on the same day.
    const warnings = computed(() =>
      // Those about nodes are in the namespace "default".
      eventStore.items
        .filter((event) => event.isWarning() && !isOver(event))
        .toSorted((one, other) => getTime(other).localeCompare(getTime(one))),
    );

    return {
      isForbidden: computed(() => !eventStore.mayBeListed),
      errors: computed(() => getErrors(eventStore)),
      hasFailed: computed(() => !eventStore.isLoaded && eventStore.failedLoading),
      isLoading: computed(() => !eventStore.isComplete),
      warnings: computed((): readonly ClusterIssueRow[] => {
        // Map.groupBy keeps the order in which it meets events and keys, so the sorting above
        // decides both the first event of a group and the order of the groups. Warnings at 10:05
        // about a, 10:03 about b and 10:01 about a give two rows: a with 10:05, then b with 10:03.
        // An object without a uid is told apart by its kind, namespace and name.
        const byObject = Map.groupBy(
          warnings.get(),
          ({ involvedObject: { uid, kind, namespace, name } }) =>
            uid ?? `${kind}/${namespace}/${name}`,
        );

        return [...byObject].flatMap(([id, [event]]) => {
          // Grouping makes no empty groups. The check is there for the type, in which the first
          // element may be undefined.
          if (!event) {
            return [];
          }

          const { involvedObject, message = "" } = event;
          const { kind = "", name = "" } = involvedObject;
          const creationTimestamp = getTime(event);

          return [
            {
              id,
              kind,
              name,
              selfLink: apiManager.lookupApiLink({ ...involvedObject, name }),
              message,
              creationTimestamp,
              ageMs: Date.now() - Date.parse(creationTimestamp),
            },
          ];
        });
      }),
    };
  },
});

export const clusterIssuesBunch = getItemListBunch<ClusterIssueRow, ClusterTab>({
  id: clusterIssuesTableKind,
  // The rows are the computed list itself, not a copy of its present value, so the table follows
  // new events.
  items: async (di, tab) => (await di.inject(clusterWarningsInjectable, tab)).warnings,
  // The id is the key of the group, and thus unique among the rows.
  getRowId: ({ id }) => id,
  lifecycle: kubeListScopeLifecycle,
});

export const clusterIssuesColumns = getInjectable({
  id: "cluster-issues-columns",
  injectionToken: clusterIssuesBunch.contributables.columnsInjectionToken,
  instantiate: () => [
    {
      ...toListColumn<ClusterIssueRow>(["Message", 300, ({ message }) => message]),
      orderNumber: 10,
    },
    { ...toListColumn<ClusterIssueRow>(["Object", 220, ({ name }) => name]), orderNumber: 20 },
    { ...toListColumn<ClusterIssueRow>(["Kind", 140, ({ kind }) => kind]), orderNumber: 30 },
    {
      id: "age",
      orderNumber: 40,
      header: "Age",
      size: 80,
      content: ({ creationTimestamp }) => <ReactiveDuration timestamp={creationTimestamp} />,
      // Sorts by the number, not by the text in the cell. The age is taken when the rows are
      // computed and doesn't grow by itself, but since all rows age alike, their order holds.
      sortingCallback: ({ ageMs }) => ageMs,
    },
  ],
});

/**
 * With errors about the event store, an empty list proves little, so the panel shows them and
 * claims no more than what was found so far.
 */
const NoIssues = ({ errors }: { readonly errors: readonly string[] }) => (
  <InfoPanel>
    {errors.length > 0 ? (
      <NothingFoundSoFar found="No issues were found" errors={errors} />
    ) : (
      <>
        <CheckIcon $size="xl" $color="success" />
        No issues found
      </>
    )}
  </InfoPanel>
);

const WarningCount = ({ warningCount }: { readonly warningCount: number }) => (
  <Div
    $flex={{ gap: "xs", verticalAlign: "center" }}
    $flexChild="fixed"
    $padding={{ top: "xl", bottom: "xs", horizontal: "xs" }}
  >
    <WarningIcon $color="warning" />
    <Span $font={{ bold: "600" }} $color="textHighlight">
      {warningCount} {warningCount === 1 ? "warning" : "warnings"}
    </Span>
  </Div>
);

/** A list of what there is to worry about in a cluster. */
export const ClusterIssues = observer(({ clusterId, tabId }: ClusterTab) => {
  const tab = { clusterId, tabId };
  // Undefined until the stores have been injected, which is why the checks below allow for no
  // state.
  const state = useInjectAsReactive(clusterWarningsInjectable, tab).get();
  const shown = useInject(selfLinkOfKubeObjectInDetailsPanelInjectionToken, tabId).get();
  const toggleDetails = useInjectDeferAwait(toggleKubeObjectDetailsPanelInjectionToken, tabId);
  const saveActiveElement = useInject(saveActiveElementInjectable, clusterId);

  // This and the check for failure come before the one for loading. A store that may not be listed
  // or has failed can be incomplete as well, and the spinner would then hide the reason.
  if (state?.isForbidden.get()) {
    return <InfoPanel>You have no right to list events, which would tell of issues</InfoPanel>;
  }

  // Concerns a store that has failed before it ever loaded. Once it is loaded, a later failure
  // leaves the list in place.
  if (state?.hasFailed.get()) {
    return (
      <InfoPanel>
        <LoadFailure clusterId={clusterId} errors={state.errors.get()} />
      </InfoPanel>
    );
  }

  if (!state || state.isLoading.get()) {
    return (
      <InfoPanel>
        <Spinner $size="xl" />
      </InfoPanel>
    );
  }

  // Counts rows, thus objects: three warnings about one pod make "1 warning".
  const warningCount = state.warnings.get().length;

  return warningCount === 0 ? (
    <NoIssues errors={state.errors.get()} />
  ) : (
    <Div $flex={{ direction: "vertical" }} $flexChild="fixed" $style={{ height: 320 }}>
      <WarningCount warningCount={warningCount} />
      <Div $flexChild $height={{ min: "zero" }}>
        <ItemListLayoutV2
          tableId={clusterIssuesTableKind}
          param={tab}
          isSelectable={false}
          resizableColumnId="message"
          isDetailsItem={({ selfLink }) => selfLink === shown?.selfLink}
          onDetails={({ selfLink }) => {
            // Has to come before the details open, as the focus may move with them and the element
            // to remember would be lost.
            saveActiveElement();

            return toggleDetails({ clusterId, selfLink });
          }}
        />
      </Div>
    </Div>
  );
});

export const issuesOfOverview = getInjectable({
  id: "issues-of-cluster-overview",
  injectionToken: clusterOverviewPartInjectionToken,
  instantiate: () => ({ orderNumber: 30, Component: ClusterIssues }),
});

/**
 * Names the event store alone. The pod store, which decides whether a warning is over, is named by
 * the part for workloads, as far as pods are among the resources shown there.
 */
export const eventStoreOfOverview = getInjectable({
  id: "event-store-of-cluster-overview",
  injectionToken: kubeListViewDependentStoreInjectionToken.for("/overview"),
  lifecycle: kubeListScopeLifecycle,
  instantiate: (di, { clusterId }) => di.inject(eventStoreInjectionToken, { clusterId }),
});
