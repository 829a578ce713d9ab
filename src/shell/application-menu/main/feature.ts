import { applicationFeature } from "#core/application/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { applicationMenuFeature } from "../feature.ts";

export const applicationMenuMainFeature = getFeature({
  id: "application-menu-main",
  register: () => {},
  dependencies: [loggerFeature, applicationFeature, applicationMenuFeature],
});
