import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { fetchFeature } from "#core/fetch/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import * as createKubeApiForConnection from "./create-kube-api-for-connection.ts";
import * as kubeJsonApi from "./kube-json-api.ts";
import * as requests from "./requests.ts";

/** Lets every process ask the API servers of clusters. */
export const internalProxyFeature = getFeature({
  id: "internal-proxy",
  register: (di) =>
    registerInjectablesFromModules(di, [createKubeApiForConnection, kubeJsonApi, requests]),
  dependencies: [fetchFeature, loggerFeature, timersFeature, varsFeature],
});
