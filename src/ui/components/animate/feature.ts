/*
 * Registers the injectables among the exports of the animation module, along with the timers
 * feature for its timeouts.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import * as animate from "./animate.tsx";

export const animateFeature = getFeature({
  id: "animate-feature",
  register: (di) => registerInjectablesFromModules(di, [animate]),
  dependencies: [timersFeature],
});
