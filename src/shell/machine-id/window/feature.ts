import { getFeature } from "#core/container/features/feature.ts";

export const machineIdRendererFeature = getFeature({
  id: "machine-id-renderer",
  register: () => {},
});
