import { getFeature } from "#core/container/features/feature.ts";
import { electronMainFeature } from "#shell/desktop-shell/main/feature.ts";

export const electronWindowMainFeature = getFeature({
  id: "electron-window-main",
  register: () => {},
  dependencies: [electronMainFeature],
});
