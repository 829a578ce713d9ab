/*
 * Registers the requesters through which a window asks main to mark, unmark and delete clusters;
 * they need messaging alone.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import * as requests from "./requests.ts";

/** Lets windows have clusters deleted. */
export const deletingClusterRendererFeature = getFeature({
  id: "deleting-cluster-renderer",
  register: (di) => registerInjectablesFromModules(di, [requests]),
  dependencies: [messagingFeature],
});
