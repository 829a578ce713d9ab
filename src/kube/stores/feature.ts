import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import * as storeDependencies from "./store-dependencies.ts";
import * as subscribing from "./subscribing.ts";

/** Keeps the stores of clusters loaded and current while somebody needs them. */
export const kubeObjectStoreFeature = getFeature({
  id: "kube-object-store-feature",
  register: (di) => registerInjectablesFromModules(di, [storeDependencies, subscribing]),
  dependencies: [clusterCommonFeature],
});
