import { getFeature } from "#core/container/features/feature.ts";
import { itemObjectListFeature } from "#resources/lists/page/feature.ts";

/** What sums up a list above it. */
export const insightsBarFeature = getFeature({
  id: "insights-bar",
  register: () => {},
  dependencies: [itemObjectListFeature],
});
