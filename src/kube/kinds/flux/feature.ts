/*
 * Gathers the five modules that declare kinds of Flux into one feature, on top of the features for
 * resource sources and object stores.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { kubeResourceFeature } from "#kube/resource-sources/feature.ts";
import { kubeObjectStoreFeature } from "#kube/stores/feature.ts";
import * as deployers from "./deployers.ts";
import * as fluxReport from "./flux-report.ts";
import * as images from "./images.ts";
import * as notifications from "./notifications.ts";
import * as sources from "./sources.ts";

/** The kinds of Flux, which deploys what stands in repositories. */
export const fluxKubeObjectsFeature = getFeature({
  id: "flux-kube-objects",
  // Modules are handed over whole, so a further module of kinds has to be imported and listed
  // here.
  register: (di) =>
    registerInjectablesFromModules(di, [deployers, fluxReport, images, notifications, sources]),
  dependencies: [kubeResourceFeature, kubeObjectStoreFeature],
});
