/*
 * Registers the one value that says whether feedback is offered. It stands apart from the menu
 * item and the dialog, whose features both depend on this one and so share the same condition.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { environmentVariablesFeature } from "#core/platform/feature.ts";
import { telemetryFeature } from "#settings/telemetry/feature.ts";
import * as isOffered from "./is-offered.ts";

/** Tells whether users can write to the makers. */
export const sendFeedbackFeature = getFeature({
  id: "send-feedback",
  register: (di) => registerInjectablesFromModules(di, [isOffered]),
  dependencies: [environmentVariablesFeature, telemetryFeature],
});
