import { getFeature } from "#core/container/features/feature.ts";
import { electronFeature } from "../feature.ts";

export const electronMainFeature = getFeature({
  id: "electron-main",
  register: () => {},
  dependencies: [electronFeature],
});
