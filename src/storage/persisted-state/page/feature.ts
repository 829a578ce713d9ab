import { getFeature } from "#core/container/features/feature.ts";
import { persistedStatePrivateFeature } from "../feature.ts";

export const persistedStateForRendererFeature = getFeature({
  id: "persisted-state-for-renderer",
  register: () => {},
  dependencies: [persistedStatePrivateFeature],
});
