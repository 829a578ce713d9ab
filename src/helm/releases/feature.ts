/*
 * Registers what the operations module exports, so that a process with this feature can ask for
 * work on releases; the messaging feature carries such requests.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import * as operations from "./operations.ts";

/** Lets both processes work with releases. */
export const helmReleaseOperationsFeature = getFeature({
  id: "helm-release-operations",
  register: (di) => registerInjectablesFromModules(di, [operations]),
  dependencies: [messagingFeature],
});
