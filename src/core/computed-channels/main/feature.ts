/*
 * Adds to the shared feature the startable that stops following on behalf of pages that have gone.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { computedChannelFeature } from "../feature.ts";
import { forgettingGonePages } from "./forget-gone-pages.ts";

export const computedChannelFeatureForMain = getFeature({
  id: "computed-channel-for-main",
  register: (di) => di.register(forgettingGonePages),
  dependencies: [computedChannelFeature],
});
