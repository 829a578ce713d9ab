import { getFeature } from "#core/container/features/feature.ts";

/** Clusters and all that speaks with them, in every window. */
export const kubeFeatureForPage = getFeature({
  id: "kube-for-page",
  register: () => {},
  dependencies: [],
});
