/*
 * Bundles the injectables of the three navigation modules into one feature, which brings the
 * history feature along because visits are recorded there.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { historyFeature } from "#workspace/navigation/history/page/feature.ts";
import * as applicationWindow from "./application-window.ts";
import * as performNavigation from "./perform-navigation.ts";
import * as recordVisit from "./record-visit.ts";

/** Takes users to places, and records where they have been. */
export const navigationFeature = getFeature({
  id: "navigation",
  // A new module of injectables has to be added to this list to be registered.
  register: (di) =>
    registerInjectablesFromModules(di, [applicationWindow, performNavigation, recordVisit]),
  dependencies: [historyFeature],
});
