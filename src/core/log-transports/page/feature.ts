import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { withAutoDisposeFeature } from "#core/graceful-close/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import * as substitutes from "./substitutes.ts";
import * as transports from "./transports.ts";

/** Takes what is logged to the console of the window, and to the main process for its files. */
export const loggerFeatureForRenderer = getFeature({
  id: "logger-feature-for-renderer",
  register: (di) => registerInjectablesFromModules(di, [transports, substitutes]),
  dependencies: [loggerFeature, withAutoDisposeFeature],
});
