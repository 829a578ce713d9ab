import { getFeature } from "#core/container/features/feature.ts";

export const runManyFeature = getFeature({
  id: "run-many-feature",
  register: () => {},
});
