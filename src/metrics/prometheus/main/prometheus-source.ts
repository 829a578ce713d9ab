/*
 * Offers the Prometheus of a cluster as a source of metrics. An observable check finds the service
 * and sends it a trivial query, and the source is enabled only while that succeeds. Each request
 * for metrics gets the details anew, lets the provider write the PromQL and sends it through the
 * shared request function. Range queries may be asked twice, first of containers and then of pods
 * as a whole.
 */
import { computed } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { computedMinuteIntervalInjectionToken } from "#core/timers/contracts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { asReactive } from "#core/utilities/reactive/reactive.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { clusterIsReadyInjectionToken } from "#kube/clusters/contracts.ts";
import { clusterPrometheusPreferencesInjectionToken } from "#kube/clusters/preferences/contracts.ts";
import { type RangeAnswer, toSpecificRequest } from "#metrics/series/contracts.ts";
import {
  type LatestPodMetric,
  type MetricsQuery,
  metricsSourceInjectionToken,
} from "#metrics/sources/contracts.ts";
import {
  metricsSourceId,
  pathPrefixPrometheusSettingInjectionToken,
  useHttpsForRequestsPrometheusSettingInjectionToken,
} from "../contracts.ts";
import {
  getPrometheusHandlerDetailsInjectionToken,
  type PrometheusHandlerDetails,
  requestPrometheusInjectionToken,
} from "./contracts.ts";

/** The Prometheus of a cluster, if it answers. Looked for while somebody wants to know, and nothing until that is over. */
export const prometheusHandlerDetailsInjectable = getInjectable({
  id: "prometheus-handler-details",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const isReady = di.inject(clusterIsReadyInjectionToken, clusterId);
    const preferences = di.inject(clusterPrometheusPreferencesInjectionToken, clusterId);
    // Each of these is observable twice over: the outer one is undefined until the setting has
    // arrived, the inner one holds its value.
    const settings = [
      asReactive(di.inject(useHttpsForRequestsPrometheusSettingInjectionToken, clusterId)),
      asReactive(di.inject(pathPrefixPrometheusSettingInjectionToken, clusterId)),
    ];
    const clock = di.inject(computedMinuteIntervalInjectionToken);
    const getDetails = di.inject(getPrometheusHandlerDetailsInjectionToken, clusterId);
    const request = di.inject(requestPrometheusInjectionToken, clusterId);

    return asyncComputed({
      getValueFromObservedPromise: async (): Promise<
        Result<PrometheusHandlerDetails> | undefined
      > => {
        // What was found is remembered. What was not may come.
        clock.get();
        // Read for the subscription alone. MobX notices only what is read before the first await,
        // so all observables have to be read up here.
        preferences.get();
        // The map reads both settings before includes looks at them, so a change of either is
        // noticed even while the other is still unknown.
        const areSettingsKnown = !settings.map((each) => each.get()?.get()).includes(undefined);

        // Undefined means not known yet, in contrast to an error, which means looked for in vain.
        // The source is disabled in both cases.
        if (!isReady.get() || !areSettingsKnown) {
          return undefined;
        }

        // Finding a service does not prove that it answers. The query "1" is a plain number in
        // PromQL, which needs no series to exist.
        const found = await getDetails({});
        const answer = found.isOk ? await request("/api/v1/query", { query: "1" }) : found;

        // On success the details are passed on and the answer "1" is dropped; on failure the error
        // of whichever step failed.
        return answer.isOk ? found : answer;
      },
      betweenUpdates: "show-latest-value",
    }).value;
  },
});

/** Everything but pods as a whole and the sandboxes of pods, which would count twice. */
const anyContainer = ".+";

/**
 * The part of an instant query's answer that is read here. Prometheus sends sample values as text,
 * after their time.
 */
type InstantAnswer = {
  readonly data: {
    readonly result: readonly {
      readonly metric: Readonly<Record<string, string>>;
      readonly value: readonly [time: number, value: string];
    }[];
  };
};

/**
 * The answer is cast and not checked, so only answers to instant queries that give a vector belong
 * here. A series without one of the labels gets an empty text for it.
 */
const toLatestMetrics = (answer: unknown): readonly LatestPodMetric[] =>
  (answer as InstantAnswer).data.result.map(({ metric: { namespace = "", pod = "" }, value }) => ({
    namespace,
    pod,
    value: Number(value[1]),
  }));

export const prometheusSourceInjectable = getInjectable({
  id: "prometheus-source",
  injectionToken: metricsSourceInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const details = di.inject(prometheusHandlerDetailsInjectable, clusterId);
    const getDetails = di.inject(getPrometheusHandlerDetailsInjectionToken, clusterId);
    const request = di.inject(requestPrometheusInjectionToken, clusterId);

    /** Gives what writes queries as this Prometheus understands them. */
    const getWriter = async (step = 0) =>
      result.map(await getDetails({}), ({ provider: { writeQuery, rateWindow } }) => {
        // No moment falls between two samples.
        const window = `${Math.max(rateWindow, Math.ceil(step))}s`;

        // The changes are spread last and win over the options of the query. The query itself
        // stays as it was, so it can be written twice with different changes.
        return (query: MetricsQuery, changes: MetricsQuery["options"]) =>
          writeQuery({ ...query, options: { ...query.options, ...changes } }, window);
      });

    return {
      id: metricsSourceId,
      label: "Prometheus",
      priority: 1,
      enabled: computed(() => details.get()?.isOk ?? false),

      requestRangeMetrics: async ({ query, params }) => {
        const { start, end, step } = toSpecificRequest(params);
        // The step widens the rate window where needed: with a rateWindow of 60, a step of 15
        // leaves "60s", while a step of 300.5 gives "301s".
        const writer = await getWriter(step);

        if (!writer.isOk) {
          return writer;
        }

        const write = writer.value;
        // A container that the query names is kept. Only without one does the pattern for any
        // container step in.
        const ofContainers = write(query, { container: query.options.container ?? anyContainer });
        const ofPods = write(query, {});

        const ask = async (text: string) =>
          (await request("/api/v1/query_range", {
            query: text,
            start,
            end,
            step,
          })) as Result<RangeAnswer>;

        const answer = await ask(ofContainers);
        // Only a successful answer without series counts as empty. An error is returned as it is,
        // without a second request.
        const isEmpty = answer.isOk && answer.value.data.result.length === 0;

        // Some clusters measure pods as a whole only.
        return isEmpty && ofPods !== ofContainers ? ask(ofPods) : answer;
      },

      requestLatestMetrics: async ({ query, params: { namespaces } }) => {
        const writer = await getWriter();

        if (!writer.isOk) {
          return writer;
        }

        // Namespaces become alternatives of a regular expression: "a" and "b" give "a|b". Without
        // any, the query gets no matcher for the namespace.
        const text = writer.value(query, { namespace: namespaces.join("|") });

        return result.map(await request("/api/v1/query", { query: text }), toLatestMetrics);
      },
    };
  },
});
