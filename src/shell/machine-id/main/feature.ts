import { getFeature } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";

export const machineIdMainFeature = getFeature({
  id: "machine-id-main",
  register: () => {},
  dependencies: [loggerFeature],
});
