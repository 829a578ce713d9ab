/*
 * Bundles the texts and the time zone conversions into one feature, which brings along the clocks
 * that the texts need to follow the time.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { computedIntervalFeature } from "#core/timers/feature.ts";
import * as timeTexts from "./time-texts.ts";
import * as timeZones from "./time-zones.ts";

/** Dates and times for users to read. */
export const timeUtilitiesFeature = getFeature({
  id: "time-utilities",
  register: (di) => registerInjectablesFromModules(di, [timeTexts, timeZones]),
  dependencies: [computedIntervalFeature],
});
