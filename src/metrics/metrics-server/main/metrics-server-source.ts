/*
 * Answers metrics queries from the measurements of the Metrics Server, in the shape of a
 * Prometheus answer. A range query first awaits a current measurement, then filters the remembered
 * minutes and sums them into a series per set of labels. A query for the latest pod metrics leaves
 * the history aside and sums the containers of each pod. Query names other than those of CPU and
 * memory usage get an error result.
 */
import { groupBy, sumBy } from "es-toolkit";
import { computed } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import type { RangeAnswer, Series } from "#metrics/series/contracts.ts";
import {
  type LatestPodMetric,
  type MetricsQuery,
  metricsSourceInjectionToken,
} from "#metrics/sources/contracts.ts";
import { metricsServerSourceId } from "../contracts.ts";
import type { Measurement, Moment } from "./history.ts";
import { measurementsInjectable } from "./measurements.ts";

/**
 * Also serves as the list of supported query names: one that is absent here is turned down before
 * anything is fetched.
 */
const measures: Readonly<Record<string, "cpu" | "memory">> = {
  cpuUsage: "cpu",
  memoryUsage: "memory",
};

/** What sets the series of an answer apart, as a query to Prometheus says it. */
const getLabelNames = ({ kind, options }: MetricsQuery): readonly string[] => {
  if (kind === "nodes") {
    return ["node"];
  }

  // The selector "pod, namespace" gives the labels `pod` and `namespace`. Other kinds, such as
  // `cluster`, have no labels to tell series apart and so end in a single total.
  return kind === "pods" ? String(options.selector ?? "pod, namespace").split(/,\s*/) : [];
};

/**
 * Two containers of pod "api-0" with 0.25 and 0.5 cores, grouped by `pod`, add the value "0.75"
 * for that minute to the series of "api-0". Values are strings, as in answers of Prometheus. The
 * moments must come oldest first, because points are appended in the order given. A series without
 * measurements in a minute gets no point there.
 */
const toRangeAnswer = (
  moments: readonly Moment[],
  measure: "cpu" | "memory",
  labelNames: readonly string[],
): RangeAnswer => {
  const found = new Map<string, Series>();

  for (const { time, measurements } of moments) {
    // Without label names all measurements get the same key and form one group.
    const groups = groupBy(measurements, ({ labels }) =>
      labelNames.map((name) => labels[name]).join("\n"),
    );

    for (const [key, group] of Object.entries(groups)) {
      const series = getOrInsertWith(found, key, () => ({
        metric: Object.fromEntries(labelNames.map((name) => [name, group[0]?.labels[name] ?? ""])),
        values: [],
      }));
      series.values.push([time, String(sumBy(group, (each) => each[measure]))]);
    }
  }

  return { status: "success", data: { resultType: "matrix", result: [...found.values()] } };
};

/**
 * The pattern is anchored at both ends and so has to match the whole name: "api-.*" takes "api-0"
 * but not "my-api-0". It is built once per query and then used for each measurement. Without a
 * container in the options, all containers of the pod count.
 */
const getPodFilter = ({ options: { podName, regexMode, container, namespace } }: MetricsQuery) => {
  const pattern = regexMode ? new RegExp(`^(?:${podName})$`) : undefined;

  return ({ labels }: Measurement) =>
    (pattern ? pattern.test(labels.pod ?? "") : labels.pod === podName) &&
    labels.namespace === namespace &&
    (!container || labels.container === container);
};

/** The Kubernetes Metrics Server. It knows what is used now. */
export const metricsServerSourceInjectable = getInjectable({
  id: "metrics-server-source",
  injectionToken: metricsSourceInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const { ofPods, ofNodes, historyOfPods, historyOfNodes } = di.inject(
      measurementsInjectable,
      clusterId,
    );

    // The fresh result only decides between success and failure. Its measurements aren't used
    // directly, as the fetch has already put them into the history, which is why it is awaited
    // before the history is read. If it fails, the error is returned even when older minutes are
    // remembered.
    const measure = async (query: MetricsQuery): Promise<Result<readonly Moment[]>> => {
      const { kind, options } = query;

      const select = (
        latest: Result<unknown>,
        history: typeof historyOfPods,
        isWanted: (measurement: Measurement) => boolean,
      ) =>
        result.map(latest, () =>
          history.getAll().map(({ time, measurements }) => ({
            time,
            measurements: measurements.filter(isWanted),
          })),
        );

      if (kind === "pods") {
        return select(await ofPods(String(options.namespace)), historyOfPods, getPodFilter(query));
      }

      if (kind === "nodes" || kind === "cluster") {
        // Without names every node is wanted, through the `?? true` below; an empty list, in
        // contrast, wants none.
        const names = options.nodeNames as readonly string[] | undefined;

        return select(
          await ofNodes(),
          historyOfNodes,
          ({ labels }) => names?.includes(labels.node ?? "") ?? true,
        );
      }

      return result.error("Unsupported metrics request");
    };

    return {
      id: metricsServerSourceId,
      label: "Kubernetes Metrics Server",
      priority: 2,
      enabled: computed(() => true),

      // Takes just the query, so the answer spans whatever minutes the history holds.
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

        // No namespaces means one request for the whole cluster. Otherwise each namespace is asked
        // by itself, and failures are tolerated: if "web" answers and "test" is refused, the pods
        // of "web" are returned. The first error is passed on only when no request succeeded.
        const { values, errors } = result.split(
          await Promise.all(
            namespaces.length > 0 ? namespaces.map((namespace) => ofPods(namespace)) : [ofPods()],
          ),
        );

        return values.length === 0 && errors.length > 0
          ? result.error(errors[0])
          : result.ok(sumByPod(values.flat(), name));
      },
    };
  },
});

/**
 * The namespace is part of the key, so pods named "api-0" in "web" and in "test" stay apart.
 */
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
