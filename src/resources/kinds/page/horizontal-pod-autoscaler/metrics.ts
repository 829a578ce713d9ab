import type { MetricSpec, MetricStatus } from "kubernetes-types/autoscaling/v2.d.ts";

type Value = {
  readonly averageUtilization?: number;
  readonly averageValue?: string;
  readonly value?: string;
};

/** What the metrics of all types and versions may have. */
type Source = {
  readonly name?: string;
  readonly metricName?: string;
  readonly metric?: { readonly name?: string };
  readonly target?: Value;
  readonly current?: Value;
};

const fields: Readonly<Record<string, string>> = {
  Resource: "resource",
  Pods: "pods",
  Object: "object",
  External: "external",
  ContainerResource: "containerResource",
};

const getSource = (metric: MetricSpec | MetricStatus): Source | undefined =>
  (metric as unknown as Readonly<Record<string, Source>>)[fields[metric.type] ?? ""];

export const getMetricName = (metric: MetricSpec | MetricStatus): string | undefined => {
  const source = getSource(metric);

  return source?.metricName ?? source?.metric?.name ?? source?.name;
};

/** "80%" of what was asked for, or a quantity. */
export const formatMetricValue = (
  metric: MetricSpec | MetricStatus | undefined,
): string | undefined => {
  const { target, current } = (metric && getSource(metric)) ?? {};
  const { averageUtilization, averageValue, value } = target ?? current ?? {};

  return averageUtilization === undefined ? (averageValue ?? value) : `${averageUtilization}%`;
};
