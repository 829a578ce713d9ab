import { getFeature } from "#core/container/features/feature.ts";

/** Metrics and costs, in every window. */
export const metricsFeatureForPage = getFeature({
  id: "metrics-for-page",
  register: () => {},
  dependencies: [],
});
