/*
 * Hands the registry's contracts, as a whole module, to the container, and builds on messaging,
 * through which processes talk.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import * as contracts from "./contracts.ts";

/** Lets both processes ask the registry of packages. */
export const packageRegistryFeature = getFeature({
  id: "package-registry",
  register: (di) => registerInjectablesFromModules(di, [contracts]),
  dependencies: [messagingFeature],
});
