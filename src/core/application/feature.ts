import { getFeature } from "#core/container/features/feature.ts";
import { runManyFeature } from "#core/run-many/feature.ts";

export const applicationFeature = getFeature({
  id: "application",
  register: () => {},
  dependencies: [runManyFeature],
});
