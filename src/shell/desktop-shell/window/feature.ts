import { getFeature } from "#core/container/features/feature.ts";
import { electronFeature } from "../feature.ts";

export const electronRendererFeature = getFeature({
  id: "electron-renderer",
  register: () => {},
  dependencies: [electronFeature],
});
