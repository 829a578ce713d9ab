import { getFeature } from "#core/container/features/feature.ts";

/** Helm charts and releases, and port forwards, in every window. */
export const helmFeatureForPage = getFeature({
  id: "helm-for-page",
  register: () => {},
  dependencies: [],
});
