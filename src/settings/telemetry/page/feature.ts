/*
 * Bundles the window's side of telemetry: the daily events, which need the timers, and the sender,
 * which needs messaging.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { telemetryFeature } from "../feature.ts";
import * as dailyEvents from "./daily-events.ts";
import * as sendEvent from "./send-event.ts";

/** Hands the events of a window to main. */
export const telemetryRendererFeature = getFeature({
  id: "telemetry-renderer-feature",
  // Takes whole modules, so a new injectable in another module is found by the container once that
  // module is in this list.
  register: (di) => registerInjectablesFromModules(di, [dailyEvents, sendEvent]),
  dependencies: [applicationFeature, messagingFeature, telemetryFeature, timersFeature],
});
