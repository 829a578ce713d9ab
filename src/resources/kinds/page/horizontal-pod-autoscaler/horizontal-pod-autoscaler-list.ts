/*
 * Lists the autoscalers with their target, metrics, limits, replicas and conditions. The metrics
 * cell joins current and wanted values through the helpers of `metrics.ts`, one text per wanted
 * metric. The exports at the end are parts of the one list bunch, named for code that needs the
 * table, its columns, its tab or the way there.
 */
import {
  type HorizontalPodAutoscaler,
  horizontalPodAutoscalerKindBunch,
} from "#kube/kinds/horizontal-pod-autoscaler/horizontal-pod-autoscaler.ts";
import { ageColumn } from "#resources/lists/page/common-columns.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { getReferenceColumn } from "#resources/lists/page/reference-links.tsx";
import { formatMetricValue, getMetricName } from "./metrics.ts";

/** "cpu: 12% / 80%" */
const getMetrics = (autoscaler: HorizontalPodAutoscaler) =>
  autoscaler.getMetrics().map((metric) => {
    const name = getMetricName(metric);
    // Undefined if the status has no metric of this name; the fallback text then stands before the
    // slash.
    const current = autoscaler.getCurrentMetrics().find((each) => getMetricName(each) === name);

    return `${name}: ${formatMetricValue(current) ?? "<unknown>"} / ${formatMetricValue(metric)}`;
  });

/**
 * A target without an API version is taken for one of `apps/v1`. A `scaleTargetRef` has no
 * namespace, so the link uses that of the autoscaler.
 */
export const horizontalPodAutoscalerBunch = getKindList(horizontalPodAutoscalerKindBunch, {
  columns: [
    getReferenceColumn(
      "Target",
      120,
      ({ spec: { scaleTargetRef }, metadata: { namespace } }: HorizontalPodAutoscaler) =>
        scaleTargetRef && {
          apiVersion: scaleTargetRef.apiVersion ?? "apps/v1",
          kind: scaleTargetRef.kind,
          name: scaleTargetRef.name,
          namespace,
        },
    ),
    ["Metrics", 140, getMetrics],
    ["Min Pods", 80, (autoscaler) => autoscaler.getMinPods()],
    ["Max Pods", 80, (autoscaler) => autoscaler.getMaxPods()],
    ["Replicas", 75, (autoscaler) => autoscaler.getReplicas()],
    ageColumn,
    ["Status", 200, (autoscaler) => autoscaler.getReadyConditions().map(({ type }) => type)],
  ],
});

export const {
  kind: horizontalPodAutoscalerTableId,
  kind: horizontalPodAutoscalersTableKind,
  columnInjectionToken: horizontalPodAutoscalerColumnInjectionToken,
  showTabBunch: showHorizontalPodAutoscalersTabBunch,
  showTabInjectionToken: showHorizontalPodAutoscalersTabInjectionToken,
  navigationTargetKind: horizontalPodAutoscalersNavigationTargetKind,
  navigateToInjectionToken: navigateToHorizontalPodAutoscalersInjectionToken,
} = horizontalPodAutoscalerBunch;
