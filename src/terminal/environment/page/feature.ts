/*
 * Registers the window's side of the request for a cluster's shell environment. It needs only
 * messaging, since main does the work.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import * as requestEnvironment from "./request-environment.ts";

/** Tells windows in which environment programs reach a cluster. */
export const clusterShellEnvRendererFeature = getFeature({
  id: "cluster-shell-env-renderer",
  register: (di) => registerInjectablesFromModules(di, [requestEnvironment]),
  dependencies: [messagingFeature],
});
