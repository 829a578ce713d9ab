/*
 * Bundles the page's side of window handling into two features, one that reports the finished page
 * and one that provides its zoom factor.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import * as pageZoomFactor from "./page-zoom-factor.ts";
import * as substitutes from "./substitutes.ts";
import * as tellThatPageIsComplete from "./tell-that-page-is-complete.ts";

/** Tells main that all areas have joined the page. So it does that last. */
export const completePageFeature = getFeature({
  id: "complete-page",
  register: (di) => registerInjectablesFromModules(di, [tellThatPageIsComplete]),
  dependencies: [applicationFeature, messagingFeature],
});

export const windowZoomFeature = getFeature({
  id: "window-zoom",
  // The test override is registered beside the real value, so tests that use this feature can find
  // it.
  register: (di) => registerInjectablesFromModules(di, [pageZoomFactor, substitutes]),
});
