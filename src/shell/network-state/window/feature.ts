import { getFeature } from "#core/container/features/feature.ts";

export const networkRendererFeature = getFeature({
  id: "network-renderer",
  register: () => {},
});
