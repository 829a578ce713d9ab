import { getFeature } from "#core/container/features/feature.ts";

/** Metrics and costs, in the main process. */
export const metricsFeatureForMain = getFeature({
  id: "metrics-for-main",
  register: () => {},
  dependencies: [],
});
