import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as tellTelemetry from "./tell-telemetry.ts";

/** Passes on what happens to the feature that sends it to the makers of the application, if there is one. */
export const tellingTelemetryFeature = getFeature({
  id: "telling-telemetry",
  register: (di) => registerInjectablesFromModules(di, [tellTelemetry]),
  dependencies: [utilityFeature],
});
