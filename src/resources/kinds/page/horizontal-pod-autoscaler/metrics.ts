/*
 * Reads the name and the value of an autoscaler metric, be it wanted or measured. Both sorts keep
 * their data in a field that depends on the metric type, so `getSource` picks that field first and
 * the exported functions work on what it returns.
 */
import type { MetricSpec, MetricStatus } from "kubernetes-types/autoscaling/v2.d.ts";
import { bytesToUnits } from "#core/utilities/texts/quantities.ts";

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

/**
 * A `Resource` metric gives what is under `resource`. A type that `fields` lacks gives undefined,
 * which the callers turn into no name and no value.
 */
const getSource = (metric: MetricSpec | MetricStatus): Source | undefined =>
  (metric as unknown as Readonly<Record<string, Source>>)[fields[metric.type] ?? ""];

export const getMetricName = (metric: MetricSpec | MetricStatus): string | undefined => {
  const source = getSource(metric);

  return source?.metricName ?? source?.metric?.name ?? source?.name;
};

/** The cluster measures memory in thousandths of a byte: "86416042666m" is "82.4Mi". */
const formatMemory = (quantity: string) => {
  // Matches only whole numbers that end in `m`; "500Mi" stays as it is.
  const [, thousandths] = /^(\d+)m$/.exec(quantity) ?? [];

  return thousandths ? bytesToUnits(Number(thousandths) / 1_000).replace("B", "") : quantity;
};

/** "80%" of what was asked for, or a quantity. */
export const formatMetricValue = (
  metric: MetricSpec | MetricStatus | undefined,
): string | undefined => {
  const { target, current } = (metric && getSource(metric)) ?? {};
  // A spec has a `target` and a status a `current`, so one expression serves both.
  const { averageUtilization, averageValue, value } = target ?? current ?? {};

  const quantity = averageValue ?? value;

  // Compared with undefined because 0 is a value too and gives "0%". A utilization wins over a
  // quantity that comes with it.
  if (averageUtilization !== undefined) {
    return `${averageUtilization}%`;
  }

  return quantity && metric && getMetricName(metric) === "memory"
    ? formatMemory(quantity)
    : quantity;
};
