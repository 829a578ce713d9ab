import { getFeature } from "#core/container/features/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";

export const utilityFeature = getFeature({
  id: "utility",
  register: () => {},
  dependencies: [varsFeature],
});
