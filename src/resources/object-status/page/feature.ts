/*
 * Registers the injectables of the status icon, along with the features for collecting
 * contributions that arrive later and for the elements it is drawn with.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { computedInjectManySettledFeature } from "#core/container/reactive/computed-inject-many-settled.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import * as statusIcon from "./status-icon.tsx";

/** Warns of objects that something is wrong with. */
export const kubeObjectStatusIconFeature = getFeature({
  id: "kube-object-status-icon-feature",
  // Takes the module as a whole, so an injectable has to be exported from there to be registered.
  register: (di) => registerInjectablesFromModules(di, [statusIcon]),
  dependencies: [computedInjectManySettledFeature, elementComponentFeature],
});
