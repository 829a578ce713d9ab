import { getFeature } from "#core/container/features/feature.ts";
import { applicationFeature } from "../feature.ts";

export const applicationElectronRendererFeature = getFeature({
  id: "application-electron-renderer-feature",
  register: () => {},
  dependencies: [applicationFeature],
});
