/*
 * Adds to the shared messaging the transport of a page, which sends, requests and listens over its
 * connection to main.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "../feature.ts";
import * as transport from "./transport.ts";

export const messagingFeatureForRenderer = getFeature({
  id: "messaging-for-renderer",
  register: (di) => registerInjectablesFromModules(di, [transport]),
  dependencies: [messagingFeature],
});
