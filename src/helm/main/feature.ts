import { getFeature } from "#core/container/features/feature.ts";
import { helmChartsMainFeature } from "#helm/charts/main/feature.ts";
import { portForwardsMainFeature } from "#helm/port-forwards/main/feature.ts";
import { helmReleasesMainFeature } from "#helm/releases/main/feature.ts";

/** Helm charts and releases, and port forwards, in the main process. */
export const helmFeatureForMain = getFeature({
  id: "helm-for-main",
  register: () => {},
  dependencies: [helmChartsMainFeature, helmReleasesMainFeature, portForwardsMainFeature],
});
