import { getFeature } from "#core/container/features/feature.ts";
import { applicationFeature } from "../feature.ts";

export const applicationFeatureForElectronMain = getFeature({
  id: "application-for-electron-main",
  register: () => {},
  dependencies: [applicationFeature],
});
