import { getFeature } from "#core/container/features/feature.ts";
import { computedIntervalFeature } from "#core/timers/feature.ts";

export const timeUtilitiesFeature = getFeature({
  id: "time-utilities",
  register: () => {},
  dependencies: [computedIntervalFeature],
});
