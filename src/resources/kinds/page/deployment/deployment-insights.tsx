/*
 * Shows a bar of summary figures in the header of the deployment list. deploymentSumsInjectable
 * derives the figures for a tab from the filtered deployments, and insights read them through
 * useSums and pass them to shared display components. The insights register under a token that
 * isn't exported, from which the bar collects them. Until the sums are instantiated the total is
 * 0, and the other figures stay undefined until the store is complete.
 */
import { sumBy } from "es-toolkit";
import { computed } from "mobx";
import { observer } from "mobx-react";
import type { ComponentType } from "react";
import { useContributions } from "#core/container/components/use-contributions.ts";
import { useInjectAsReactive } from "#core/container/components/use-sync-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken } from "#core/container/injection-token.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import { deploymentStoreInjectionToken } from "#kube/kinds/deployment/deployment.ts";
import { getHumanReadableStatus } from "#kube/kinds/deployment/deployment-status.ts";
import { type ClusterTab, clusterTabLifecycle } from "#kube/namespaces/contracts.ts";
import {
  AvailabilityInsight,
  ItemsCountInsight,
  NamespacesInsight,
  RequestNewInsight,
  StatusInsight,
  WarningsInsight,
} from "#resources/lists/insights/page/insights.tsx";
import {
  defaultItemListHeaderItemInjectionToken,
  type ListPartProps,
} from "#resources/lists/page/list-tokens.ts";
import { kubeObjectStatusTextsForObjectInjectable } from "#resources/object-status/page/status-icon.tsx";
import { MunichBar } from "#ui/components/layout/spaces.tsx";
import { deploymentBunch, deploymentTableId } from "./deployment-list.tsx";

/** The deployments that pass the filters of the list in a tab. */
export const filteredDeploymentsInViewInjectionToken =
  deploymentBunch.consumables.filteredItemsInjectionToken;

type Insight = { readonly orderNumber: number; readonly Component: ComponentType<ClusterTab> };

const insightInjectionToken = getInjectionToken<Insight>({ id: "deployment-header-insight-item" });

/** Nothing but the replicas is summed up before all deployments are there. */
export const deploymentSumsInjectable = getInjectable({
  id: "deployment-sums",
  lifecycle: clusterTabLifecycle,
  // Asynchronous because the store and the filtered list are awaited. What it resolves to is a
  // computed, not a snapshot, so later changes don't need a new instance.
  instantiate: async (di, tab: ClusterTab) => {
    const store = await di.inject(deploymentStoreInjectionToken, tab);
    const filtered = await di.inject(filteredDeploymentsInViewInjectionToken, tab);
    const statusTexts = di.inject(kubeObjectStatusTextsForObjectInjectable, {
      apiVersion: "apps/v1",
      kind: "Deployment",
      ...tab,
    });

    // The get() calls on the filtered list and the status texts belong inside the computed, so
    // that it recomputes when they change.
    return computed(() => {
      const deployments = filtered.get();
      const total = sumBy(deployments, (deployment) => deployment.getDesiredReplicas());

      // Spreading false adds nothing, so an incomplete store yields the total alone. The Set
      // counts a namespace once however many deployments it holds, while warnings count texts and
      // not deployments: three deployments with 2, 0 and 1 texts give 3.
      return {
        total,
        ...(store.isComplete && {
          running: sumBy(deployments, (deployment) => deployment.getCurrentReadyReplicas()),
          statuses: deployments.map(getHumanReadableStatus),
          namespaces: new Set(deployments.map((deployment) => deployment.getNs())).size,
          warnings: deployments.flatMap((deployment) =>
            statusTexts
              .get()
              .map((getText) => getText(deployment))
              .filter(isDefined),
          ).length,
        }),
      };
    });
  },
});

/**
 * The first get() unwraps the asynchronous injection and may give nothing yet; the second reads
 * the computed. The fallback has the same shape as the sums of an incomplete store, so callers
 * handle both alike.
 */
const useSums = (tab: ClusterTab) =>
  useInjectAsReactive(deploymentSumsInjectable, tab).get()?.get() ?? { total: 0 };

/**
 * Wraps a component as a contribution to the bar. The id must differ between insights, since it is
 * what tells their injectable ids apart.
 */
const getInsight = (id: string, orderNumber: number, Component: ComponentType<ClusterTab>) =>
  getInjectable({
    id: `deployment-list-view-${id}-insight-item`,
    injectionToken: insightInjectionToken,
    // observer makes the component re-render when the computed read by useSums changes, so the
    // insights below can be plain functions.
    instantiate: () => ({ orderNumber, Component: observer(Component) }),
  });

const tableId = deploymentTableId;

/**
 * Takes the tab itself and not the sums, so it doesn't depend on them.
 */
export const countInsight = getInsight("count", 0, (tab) => (
  <ItemsCountInsight tableId={tableId} param={tab as never} />
));

/**
 * The total can be known before running, which stays undefined until the store is complete.
 */
export const availabilityInsight = getInsight("availability", 10, (tab) => {
  const { total, running } = useSums(tab);

  return <AvailabilityInsight tableId={tableId} total={total} running={running} />;
});

export const statusInsight = getInsight("status", 20, (tab) => (
  <StatusInsight
    tableId={tableId}
    statuses={useSums(tab).statuses}
    alwaysVisibleStatuses={["Running", "Stopped"]}
    statusTooltips={{
      Running:
        "Is available, Is Progressing, more than one desired pods, all desired pods are up to date and available",
      Stopped: "Status = Stopped or desired = 0",
    }}
  />
));

export const namespacesInsight = getInsight("namespaces", 30, (tab) => (
  <NamespacesInsight tableId={tableId} namespaces={useSums(tab).namespaces} />
));

export const warningInsight = getInsight("warning", 40, (tab) => (
  <WarningsInsight tableId={tableId} warnings={useSums(tab).warnings} />
));

/**
 * Needs no figures, so it ignores the tab.
 */
export const requestNewInsight = getInsight("request-new", 100, () => (
  <RequestNewInsight tableId={tableId} />
));

/**
 * param is typed for lists in general. Here it is taken as the ClusterTab and spread, since the
 * insights expect its fields as props.
 */
const Insights = observer(({ param }: ListPartProps) => (
  <MunichBar
    $flex={{ verticalAlign: "center", gap: { column: "l", row: "xxs" }, wrap: true }}
    $border={{ top: { width: "xxs", color: "grey60" } }}
    $relative
    $padding={{ vertical: "xxs", left: "s", right: "5xl" }}
  >
    {useContributions(insightInjectionToken).map(({ id, Component }) => (
      <Component key={id} {...(param as ClusterTab)} />
    ))}
  </MunichBar>
));

/**
 * Bound to the deployment table through for(), so the bar is contributed to that table's header.
 */
export const insightsBarHeaderItem = getInjectable({
  id: "deployments-list-view-insights-bar-header-item",
  injectionToken: defaultItemListHeaderItemInjectionToken.for(deploymentTableId),
  instantiate: () => ({ orderNumber: 10, Component: Insights }),
});
