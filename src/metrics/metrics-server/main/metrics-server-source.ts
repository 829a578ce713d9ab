import { groupBy, sumBy } from "es-toolkit";
import { computed } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import type { RangeAnswer } from "#metrics/series/contracts.ts";
import {
  type LatestPodMetric,
  type MetricsQuery,
  metricsSourceInjectionToken,
} from "#metrics/sources/contracts.ts";
import { metricsServerSourceId } from "../contracts.ts";
import { type Measurement, measurementsInjectable } from "./measurements.ts";

const measures: Readonly<Record<string, "cpu" | "memory">> = {
  cpuUsage: "cpu",
  memoryUsage: "memory",
};

/** What sets the series of an answer apart, as a query to Prometheus says it. */
const getLabelNames = ({ kind, options }: MetricsQuery): readonly string[] => {
  if (kind === "nodes") {
    return ["node"];
  }

  return kind === "pods" ? String(options.selector ?? "pod, namespace").split(/,\s*/) : [];
};

const toRangeAnswer = (
  measurements: readonly Measurement[],
  measure: "cpu" | "memory",
  labelNames: readonly string[],
): RangeAnswer => {
  const groups = groupBy(measurements, ({ labels }) =>
    labelNames.map((name) => labels[name]).join("\n"),
  );

  return {
    status: "success",
    data: {
      resultType: "matrix",
      result: Object.values(groups).map((group) => ({
        metric: Object.fromEntries(labelNames.map((name) => [name, group[0]?.labels[name] ?? ""])),
        values: [
          [
            Math.max(...group.map(({ time }) => time)),
            String(sumBy(group, (each) => each[measure])),
          ],
        ],
      })),
    },
  };
};

const getPodFilter = ({ options: { podName, regexMode, container } }: MetricsQuery) => {
  const pattern = regexMode ? new RegExp(`^(?:${podName})$`) : undefined;

  return ({ labels }: Measurement) =>
    (pattern ? pattern.test(labels.pod ?? "") : labels.pod === podName) &&
    (!container || labels.container === container);
};

/** The Kubernetes Metrics Server. It knows what is used now, and nothing of the past. */
export const metricsServerSourceInjectable = getInjectable({
  id: "metrics-server-source",
  injectionToken: metricsSourceInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const measurements = di.inject(measurementsInjectable, clusterId);

    const measure = async (query: MetricsQuery): Promise<Result<readonly Measurement[]>> => {
      const { kind, options } = query;

      if (kind === "pods") {
        return result.map(await measurements.ofPods(String(options.namespace)), (pods) =>
          pods.filter(getPodFilter(query)),
        );
      }

      if (kind === "nodes") {
        return measurements.ofNodes();
      }

      if (kind === "cluster") {
        const names = new Set(options.nodeNames as readonly string[]);

        return result.map(await measurements.ofNodes(), (nodes) =>
          nodes.filter(({ labels }) => names.has(labels.node ?? "")),
        );
      }

      return result.error("Unsupported metrics request");
    };

    return {
      id: metricsServerSourceId,
      label: "Kubernetes Metrics Server",
      priority: 2,
      enabled: computed(() => true),

      requestRangeMetrics: async ({ query }) => {
        const name = measures[query.queryName];

        return name
          ? result.map(await measure(query), (measured) =>
              toRangeAnswer(measured, name, getLabelNames(query)),
            )
          : result.error(`Unsupported query name ${query.queryName}`);
      },

      requestLatestMetrics: async ({ query, params: { namespaces } }) => {
        const name = measures[query.queryName];

        if (!name) {
          return result.error(`Unsupported query name ${query.queryName}`);
        }

        if (query.kind !== "latest-pods-metrics") {
          return result.error("Not implemented");
        }

        const { values, errors } = result.split(
          await Promise.all(
            namespaces.length > 0
              ? namespaces.map((namespace) => measurements.ofPods(namespace))
              : [measurements.ofPods()],
          ),
        );

        return values.length === 0 && errors.length > 0
          ? result.error(errors[0])
          : result.ok(sumByPod(values.flat(), name));
      },
    };
  },
});

const sumByPod = (
  measurements: readonly Measurement[],
  measure: "cpu" | "memory",
): readonly LatestPodMetric[] =>
  Object.values(groupBy(measurements, ({ labels }) => `${labels.namespace}/${labels.pod}`)).map(
    (group) => ({
      namespace: group[0]?.labels.namespace ?? "",
      pod: group[0]?.labels.pod ?? "",
      value: sumBy(group, (each) => each[measure]),
    }),
  );
