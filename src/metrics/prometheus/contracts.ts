import type { IObservableValue } from "mobx";
import type { PrometheusProvider } from "#catalog/clusters/contracts.ts";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import { getComputedChannel, getRequestChannel } from "#core/messaging/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { RangeAnswer } from "#metrics/series/contracts.ts";

/** The id of the source of metrics. */
export const metricsSourceId = "prometheus";

/** "monitoring/services/prometheus:9090": the part of its path that the API server's proxy is told. */
export type PrometheusDetails = { readonly prometheusPath: string };

/** The argument is the cluster id. Nothing while it is looked for. */
export const prometheusDetailsChannel = getComputedChannel<
  Result<PrometheusDetails, string> | undefined,
  string
>("prometheus-details");

export const prometheusMetricsProvidersChannel = getComputedChannel<
  readonly PrometheusProvider[],
  string
>("prometheus-metrics-providers");

/** From one time to another, in whole seconds since the epoch. */
type PrometheusRange = {
  readonly start: number;
  readonly end: number;
  readonly step: number;
};

export const prometheusQueryRangeChannel = getRequestChannel<
  PrometheusRange & { readonly clusterId: string; readonly query: string },
  Result<RangeAnswer, string>
>("prometheus-query-range");

// How the Prometheus of a cluster is spoken to

export const useHttpsForRequestsPrometheusSettingInjectionToken = getInjectionToken2<
  (clusterId: string) => Promise<IObservableValue<boolean>>
>({ id: "use-https-for-requests-prometheus-setting", cardinality: "one" })();

/** The prefix of Prometheus' paths behind its service: "/prometheus", or nothing. */
export const pathPrefixPrometheusSettingInjectionToken = getInjectionToken2<
  (clusterId: string) => Promise<IObservableValue<string>>
>({ id: "path-prefix-prometheus-setting", cardinality: "one" })();
