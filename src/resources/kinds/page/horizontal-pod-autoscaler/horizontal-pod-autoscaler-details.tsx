/*
 * Shows an autoscaler with its replicas, target, conditions and metrics. For the metrics table
 * each wanted metric of the spec is paired with the measured one of the status, and the columns
 * then format both halves with the helpers of `metrics.ts`. The table is wrapped in `replaceable`
 * under a token of its own.
 */
import type { MetricSpec, MetricStatus } from "kubernetes-types/autoscaling/v2.d.ts";
import { horizontalPodAutoscalerKindBunch } from "#kube/kinds/horizontal-pod-autoscaler/horizontal-pod-autoscaler.ts";
import { horizontalPodAutoscalerMetricsComponentInjectionToken } from "#resources/details/items/replaceable-views.ts";
import { DetailItemTable } from "#resources/details/page/detail-item-table.tsx";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { replaceable } from "#resources/details/page/replaceable.tsx";
import { toConditions, toReference } from "#resources/details/page/values.tsx";
import { formatMetricValue, getMetricName } from "./metrics.ts";

/**
 * `current` is undefined as long as the status holds no metric of the same type and name.
 */
type Metric = { readonly wanted: MetricSpec; readonly current: MetricStatus | undefined };

const columns = [
  {
    id: "name",
    header: "Metric",
    // Reads like "Resource cpu"; a metric without a name shows its type only.
    renderValue: ({ wanted }: Metric) => `${wanted.type} ${getMetricName(wanted) ?? ""}`,
  },
  {
    id: "current",
    header: "Current",
    size: 120,
    renderValue: ({ current }: Metric) => formatMetricValue(current) ?? "<unknown>",
  },
  {
    id: "target",
    header: "Target",
    size: 120,
    renderValue: ({ wanted }: Metric) => formatMetricValue(wanted),
  },
];

/**
 * Replicas read like "2 current, 3 desired, 1 to 5 allowed", with 0 desired while there is no
 * status. Metrics are paired by type and name together, since a Resource and a Pods metric may
 * share a name, and the same two make up the row id.
 */
export const horizontalPodAutoscalerDetailsInjectable = getKindDetails(
  horizontalPodAutoscalerKindBunch,
  {
    firstRows: [
      [
        "Replicas",
        ({ object }) =>
          [
            `${object.getReplicas()} current`,
            `${object.status?.desiredReplicas ?? 0} desired`,
            `${object.getMinPods()} to ${object.getMaxPods()} allowed`,
          ].join(", "),
      ],
    ],
    rows: [
      [
        "Reference",
        ({ object, ...tab }) =>
          toReference({ ...object.spec.scaleTargetRef, namespace: object.getNs() }, tab),
      ],
      ["Conditions", ({ object }) => toConditions(object.getConditions())],
    ],
    sections: [
      {
        title: "Metrics",
        orderNumber: 10,
        Component: replaceable(
          horizontalPodAutoscalerMetricsComponentInjectionToken,
          ({ object }) => (
            <DetailItemTable
              items={object.getMetrics().map((wanted) => ({
                wanted,
                current: object
                  .getCurrentMetrics()
                  .find(
                    (metric) =>
                      metric.type === wanted.type &&
                      getMetricName(metric) === getMetricName(wanted),
                  ),
              }))}
              columns={columns}
              getRowId={({ wanted }) => `${wanted.type} ${getMetricName(wanted)}`}
              primaryColumnId="name"
            />
          ),
        ),
      },
    ],
  },
);
