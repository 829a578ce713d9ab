import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { internalProxyFeature } from "#kube/internal-proxy/feature.ts";
import { kubeObjectStoreFeature } from "#kube/stores/feature.ts";
import * as kubeResourceName from "./kube-resource-name.ts";
import * as resourcesOfAnyKind from "./resources-of-any-kind.ts";
import * as sources from "./sources.ts";

/** Lets every process read the objects of clusters without stores. */
export const kubeClusterResourcesFeature = getFeature({
  id: "kube-cluster-resources",
  register: (di) => registerInjectablesFromModules(di, [sources]),
  dependencies: [internalProxyFeature, kubeObjectStoreFeature],
});

/** Lets it read and change objects of any kind that a cluster serves, also of those that have no class. */
export const kubeResourceFeature = getFeature({
  id: "kube-resource",
  register: (di) => registerInjectablesFromModules(di, [kubeResourceName, resourcesOfAnyKind]),
  dependencies: [internalProxyFeature, kubeClusterResourcesFeature],
});
