import type { PrometheusProvider as ProviderSummary } from "#catalog/clusters/contracts.ts";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { PrometheusSettings } from "#kube/clusters/preferences/contracts.ts";
import type { PrometheusDetails } from "../contracts.ts";
import type { WriteQuery } from "./queries.ts";

export type Cancellable = { readonly signal?: AbortSignal };

/** Knows how one way of installing Prometheus looks. */
export type PrometheusProvider = ProviderSummary & {
  readonly getPrometheusService: (
    options: Cancellable,
  ) => Promise<Result<PrometheusSettings & { readonly since: string }>>;
  readonly writeQuery: WriteQuery;
  /** In seconds. Rates need at least four measurements. */
  readonly rateWindow: number;
};

/** One set for each cluster. */
export const prometheusProviderInjectionToken = getInjectionToken2<
  (clusterId: string) => PrometheusProvider
>({ id: "prometheus-provider", cardinality: "zero-or-many" })();

export type PrometheusHandlerDetails = PrometheusDetails & {
  readonly provider: PrometheusProvider;
};

/** Finds the Prometheus of a cluster: that which the user configured, else the first that is there. */
export const getPrometheusHandlerDetailsInjectionToken = getInjectionToken2<
  (clusterId: string) => (options: Cancellable) => Promise<Result<PrometheusHandlerDetails>>
>({ id: "get-prometheus-handler-details", cardinality: "one" })();

/** Asks its HTTP API: `query(["/api/v1/query", { query: "up" }])` */
export const requestPrometheusInjectionToken = getInjectionToken2<
  (
    clusterId: string,
  ) => (
    apiPath: string,
    parameters: Readonly<Record<string, string | number>>,
  ) => Promise<Result<unknown>>
>({ id: "request-prometheus", cardinality: "one" })();
