import { getFeature } from "#core/container/features/feature.ts";
import { helmReleasesFeature } from "#helm/releases/page/feature.ts";

/** Helm charts and releases, and port forwards, in every window. */
export const helmFeatureForPage = getFeature({
  id: "helm-for-page",
  register: () => {},
  dependencies: [helmReleasesFeature],
});
