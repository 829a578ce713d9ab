/*
 * Registers nothing of its own and just brings in the logging feature.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";

export const urlRouterRendererFeature = getFeature({
  id: "url-router-renderer",
  register: () => {},
  dependencies: [loggerFeature],
});
