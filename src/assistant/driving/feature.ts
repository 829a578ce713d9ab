import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import * as preferences from "./preferences.ts";

/** The user's preferences about AI tools that drive his windows, in all processes. */
export const aiToolDrivingPreferencesFeature = getFeature({
  id: "ai-tool-driving-preferences",
  register: (di) => registerInjectablesFromModules(di, [preferences]),
  dependencies: [persistedStateFeature, tellingTelemetryFeature],
});
