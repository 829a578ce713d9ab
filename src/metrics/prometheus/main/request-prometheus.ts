/*
 * Sends a query to the Prometheus of a cluster through the proxy of the API server. It first gets
 * the details of the service, then builds the address from them, the path prefix and the
 * parameters. An error that Prometheus reports itself is passed on in its own words. After any
 * other failure of the request the remembered service is forgotten, so that the next request
 * searches again.
 */
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { asNonReactive } from "#core/utilities/reactive/reactive.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { hasStringProperty } from "#core/utilities/values/guards.ts";
import { JsonApiErrorParsed } from "#kube/api/json-api.ts";
import { kubeFetchJsonInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { pathPrefixPrometheusSettingInjectionToken } from "../contracts.ts";
import {
  getPrometheusHandlerDetailsInjectionToken,
  requestPrometheusInjectionToken,
} from "./contracts.ts";
import { prometheusServiceInjectable } from "./find-prometheus.ts";

/** What stands between the user and Prometheus takes longer addresses for an attack. */
const longestAddress = 4_000;

/** Prometheus itself tells what is wrong with a query. Other failures are told by what is in front of it. */
const getOwnError = (error: unknown): string | undefined =>
  error instanceof JsonApiErrorParsed &&
  isObject(error.error) &&
  hasStringProperty(error.error, "errorType") &&
  hasStringProperty(error.error, "error")
    ? error.error.error
    : undefined;

export const requestPrometheusInjectable = getInjectable({
  id: "request-prometheus",
  injectionToken: requestPrometheusInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const getDetails = di.inject(getPrometheusHandlerDetailsInjectionToken, clusterId);
    const pathPrefix = di.inject(pathPrefixPrometheusSettingInjectionToken, clusterId);
    const fetchJson = di.inject(kubeFetchJsonInjectionToken, clusterId);
    // The same instance for the cluster that getDetails relies on, so forgetting here reaches what
    // is remembered there.
    const service = di.inject(prometheusServiceInjectable, clusterId);

    return async (apiPath, parameters): Promise<Result<unknown>> => {
      const details = await getDetails({});

      // Nothing was asked yet, so there is nothing to forget.
      if (!details.isOk) {
        return details;
      }

      const prefix = asNonReactive(await pathPrefix);
      // For example /api/v1/namespaces/monitoring/services/prometheus:9090/proxy/api/v1/query. The
      // prefix belongs to Prometheus and so comes after "proxy".
      const path = `/api/v1/namespaces/${details.value.prometheusPath}/proxy${prefix}${apiPath}`;
      const query = new URLSearchParams(
        Object.entries(parameters).map(([name, value]) => [name, String(value)]),
      );
      // Prometheus takes the same parameters in the body of a POST. Only the encoded query is
      // measured, without the path; exactly 4000 characters still go by GET.
      const answer = await (String(query).length > longestAddress
        ? fetchJson(path, { method: "POST", body: query })
        : fetchJson(`${path}?${query}`));

      if (answer.isOk) {
        return answer;
      }

      const ownError = getOwnError(answer.error);

      // Prometheus was reached and only disliked the query, so the service stays remembered.
      if (ownError !== undefined) {
        return result.error(new Error(ownError));
      }

      // It may have been removed, or have come to another place.
      service.forget();

      return answer;
    };
  },
});
