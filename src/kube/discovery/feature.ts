/*
 * Registers the injectables of the discovery module, along with the internal proxy feature that
 * their requests to clusters depend on.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { internalProxyFeature } from "#kube/internal-proxy/feature.ts";
import * as discover from "./discover.ts";

/** Finds out what clusters serve. */
export const kubeUtilitiesFeature = getFeature({
  id: "kube-utilities",
  register: (di) => registerInjectablesFromModules(di, [discover]),
  dependencies: [internalProxyFeature],
});
