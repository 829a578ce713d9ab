import { applicationFeature } from "#core/application/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";

export const withAutoDisposeFeature = getFeature({
  id: "with-auto-dispose",
  register: () => {},
  dependencies: [applicationFeature],
});
