import { getFeature } from "#core/container/features/feature.ts";

/** Clusters and all that speaks with them, in the main process. */
export const kubeFeatureForMain = getFeature({
  id: "kube-for-main",
  register: () => {},
  dependencies: [],
});
