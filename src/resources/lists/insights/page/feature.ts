import { getFeature } from "#core/container/features/feature.ts";
import { itemObjectListFeature } from "#resources/lists/page/feature.ts";

/** The bar above a list that sums it up. */
export const insightsBarFeature = getFeature({
  id: "insights-bar",
  register: () => {},
  dependencies: [itemObjectListFeature],
});
