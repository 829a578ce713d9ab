import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { withAutoDisposeFeature } from "#core/graceful-close/feature.ts";
import * as backoff from "./backoff.ts";
import * as clocks from "./clocks.ts";
import * as delay from "./delay.ts";
import * as setTimers from "./set-timers.ts";

/** Timers that end with the application, and what is built on them. */
export const timersFeature = getFeature({
  id: "timers",
  register: (di) => registerInjectablesFromModules(di, [setTimers, delay, backoff]),
  dependencies: [withAutoDisposeFeature],
});

/** Clocks that run while they are observed. */
export const computedIntervalFeature = getFeature({
  id: "computed-interval",
  register: (di) => registerInjectablesFromModules(di, [clocks]),
  dependencies: [timersFeature],
});
