import { getFeature } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";

export const urlRouterMainFeature = getFeature({
  id: "url-router-main",
  register: () => {},
  dependencies: [loggerFeature],
});
