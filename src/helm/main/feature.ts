import { getFeature } from "#core/container/features/feature.ts";

/** Helm charts and releases, and port forwards, in the main process. */
export const helmFeatureForMain = getFeature({
  id: "helm-for-main",
  register: () => {},
  dependencies: [],
});
