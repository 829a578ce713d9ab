/*
 * Registers the injectables of the two modules beside it, and lists the features that supply what
 * they inject, such as kubectl's path, kubeconfigs, child processes, timers and messages.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { environmentVariablesMainFeature } from "#core/platform/main/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { clusterKubeconfigMainFeature } from "#kube/connection/main/feature.ts";
import { kubeKindsFeature } from "#kube/kinds/feature.ts";
import { kubectlMainFeature } from "#kube/kubectl/main/feature.ts";
import { execMainFeature } from "#storage/child-processes/main/feature.ts";
import * as forwards from "./forwards.ts";
import * as routes from "./routes.ts";

/** Forwards ports of clusters for all windows. */
export const portForwardsMainFeature = getFeature({
  id: "port-forwards-main",
  // Namespace imports hold only what a module exports, so an injectable must be exported from one
  // of these two to be registered here.
  register: (di) => registerInjectablesFromModules(di, [forwards, routes]),
  dependencies: [
    clusterKubeconfigMainFeature,
    clusterCommonFeature,
    environmentVariablesMainFeature,
    execMainFeature,
    kubeKindsFeature,
    kubectlMainFeature,
    loggerFeature,
    messagingFeature,
    timersFeature,
  ],
});
