import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { migrateExtensionStoreFeature } from "#storage/extension-store/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { migrationsFeature } from "#storage/persisted-state/migrations/feature.ts";
import * as decorators from "./decorators.ts";
import * as errorEvents from "./error-events.ts";
import * as setting from "./setting.ts";

/** Whether the user allows telemetry, and what makes events of functions and errors. */
export const telemetryFeature = getFeature({
  id: "telemetry-feature",
  register: (di) => registerInjectablesFromModules(di, [decorators, errorEvents, setting]),
  dependencies: [
    loggerFeature,
    migrateExtensionStoreFeature,
    migrationsFeature,
    persistedStateFeature,
    tellingTelemetryFeature,
  ],
});
