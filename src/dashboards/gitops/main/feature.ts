import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { entitySourceKubernetesResourceFeature } from "#kube/clusters/entities/main/feature.ts";
import * as argoNavigator from "./argo-navigator.ts";
import * as fluxNavigator from "./flux-navigator.ts";

/** Shows Flux in the navigator, in the clusters that have it. */
export const fluxNavigatorSourceFeature = getFeature({
  id: "flux-source",
  register: (di) => registerInjectablesFromModules(di, [fluxNavigator]),
  dependencies: [entitySourceKubernetesResourceFeature],
});

/** The same for Argo CD and Argo Rollouts. */
export const argoNavigatorSourceFeature = getFeature({
  id: "argo-source",
  register: (di) => registerInjectablesFromModules(di, [argoNavigator]),
  dependencies: [entitySourceKubernetesResourceFeature],
});
