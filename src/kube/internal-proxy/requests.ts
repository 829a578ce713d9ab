/*
 * Offers requests to a cluster's Kubernetes API as injectable functions, kept by cluster id. Each
 * injectable gets the `KubeJsonApi` of its cluster when it is created and hands later requests on
 * to it. One helper builds the four verbs, while the fetch with a free `init` stands on its own.
 */
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import type { InjectionToken2 } from "#core/container/injection-token.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { JsonApiRequest } from "#kube/api/json-api.ts";
import type { KubeJsonApi } from "#kube/api/kube-json-api.ts";
import {
  apiKubeDeleteInjectionToken,
  apiKubeGetInjectionToken,
  apiKubePatchInjectionToken,
  apiKubePostInjectionToken,
  kubeFetchJsonInjectionToken,
  kubeJsonApiInjectionToken,
} from "./contracts.ts";

const getRequestInjectable = <Request extends JsonApiRequest>(
  injectionToken: InjectionToken2<
    (clusterId: string) => (request: Request) => Promise<Result<unknown, Error>>
  >,
  verb: "getV2" | "postV2" | "patchV2" | "delV2",
) =>
  getInjectable({
    id: injectionToken.id,
    injectionToken,
    lifecycle: getKeyedSingletonLifecycle<string>(),
    instantiate: (di, clusterId: string) => {
      const api: KubeJsonApi = di.inject(kubeJsonApiInjectionToken, clusterId);

      // The method is looked up on `api` at each call, which keeps `api` as its `this`; a method
      // taken out beforehand would lose it.
      return (request: Request) => api[verb](request) as Promise<Result<unknown, Error>>;
    },
  });

export const apiKubeGetInjectable = getRequestInjectable(apiKubeGetInjectionToken, "getV2");
export const apiKubePostInjectable = getRequestInjectable(apiKubePostInjectionToken, "postV2");
export const apiKubePatchInjectable = getRequestInjectable(apiKubePatchInjectionToken, "patchV2");
export const apiKubeDeleteInjectable = getRequestInjectable(apiKubeDeleteInjectionToken, "delV2");

export const kubeFetchJsonInjectable = getInjectable({
  id: "kube-fetch-json",
  injectionToken: kubeFetchJsonInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const api = di.inject(kubeJsonApiInjectionToken, clusterId);

    // A `URLSearchParams` body is sent as a form. Its content type replaces `init.headers` as a
    // whole, so other headers given with such a body don't go along. Any other `init` is passed on
    // unchanged.
    return (path, init = {}) =>
      api.fetchParsed({
        path,
        init:
          init.body instanceof URLSearchParams
            ? { ...init, headers: { "content-type": "application/x-www-form-urlencoded" } }
            : init,
      }) as Promise<Result<unknown, Error>>;
  },
});
