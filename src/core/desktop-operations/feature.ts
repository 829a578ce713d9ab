import { getFeature } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";

export const electronFeature = getFeature({
  id: "electron",
  register: () => {},
  dependencies: [loggerFeature],
});
