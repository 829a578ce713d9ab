/*
 * Registers what makes dates follow the chosen time zone, and names the features this depends on,
 * among them the one that holds the user's choice.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { userPreferencesFeature } from "#settings/user-preferences/feature.ts";
import * as followTimeZone from "./follow-time-zone.ts";

/** Writes dates in the time zone that the user has chosen. */
export const timeZonePageFeature = getFeature({
  id: "time-zone-page",
  register: (di) => registerInjectablesFromModules(di, [followTimeZone]),
  dependencies: [applicationFeature, userPreferencesFeature, varsFeature],
});
