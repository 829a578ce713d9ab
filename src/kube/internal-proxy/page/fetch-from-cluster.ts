/*
 * Builds the window's ways to reach a cluster through the proxy: a plain fetch under one prefix
 * and a `JsonApi` under the other. Both rest on `createFetch`, which puts the cluster's path
 * before the requested one, spreads endless requests over several hosts and refuses redirects.
 */
import type { Di } from "#core/container/di.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { isDevelopmentInjectionToken } from "#core/platform/contracts.ts";
import { hostsForStreams } from "#desktop/connection/addresses.ts";
import { JsonApi } from "#kube/api/json-api.ts";
import {
  apiBaseInjectionToken,
  apiKubePrefix,
  apiPrefix,
  fetchFromClusterInjectionToken,
  hostHeaderBaseForInternalApisInjectionToken,
  pathOfClusters,
} from "../contracts.ts";
import { isEndless } from "../endless-answers.ts";
import { getJsonApiDependencies } from "../json-api-dependencies.ts";
import { withoutRedirects } from "../without-redirects.ts";

/**
 * Shared by all clusters of the window, as it belongs to the module.
 */
let streams = 0;

/**
 * Taking turns keeps long-lived streams from using up the connections that a browser allows to one
 * host over HTTP/1.1. The count rises first, so with three hosts the indexes run 1, 2, 0.
 */
const nextHostForStreams = () => {
  streams += 1;

  return hostsForStreams[streams % hostsForStreams.length];
};

const createFetch = (di: Di, clusterId: string, prefix: string) => {
  const host = di.inject(hostHeaderBaseForInternalApisInjectionToken);
  const base = `${pathOfClusters}${clusterId}${prefix}`;

  // `credentials` follows the spread, so a caller's `init` can't change it.
  return withoutRedirects((path, init) =>
    fetch(`https://${isEndless(path) ? `${nextHostForStreams()}.` : ""}${host}${base}${path}`, {
      ...init,
      // That is how main knows us.
      credentials: "include",
    }),
  );
};

export const fetchFromClusterInjectable = getInjectable({
  id: "fetch-from-cluster",
  injectionToken: fetchFromClusterInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  causesSideEffects: true,
  instantiate: (di, clusterId: string) => createFetch(di, clusterId, apiKubePrefix),
});

export const apiBaseInjectable = getInjectable({
  id: "api-base",
  injectionToken: apiBaseInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  causesSideEffects: true,
  instantiate: (di, clusterId: string) =>
    new JsonApi(getJsonApiDependencies(di, createFetch(di, clusterId, apiPrefix)), {
      serverAddress: `https://${clusterId}`,
      debug: di.inject(isDevelopmentInjectionToken),
    }),
});
