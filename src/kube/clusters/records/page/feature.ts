/*
 * Registers what the window serves about its cluster sources, together with the channels and
 * utilities this needs. Main has a feature of its own for the receiving end.
 */
import { utilityFeature } from "#core/basics/feature.ts";
import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { clusterSourceFeature } from "../feature.ts";
import * as serveSources from "./serve-sources.ts";

/** Lets features of the application window put clusters into the catalog. */
export const clusterSourceFeatureForRenderer = getFeature({
  id: "cluster-source-for-renderer-feature",
  register: (di) => registerInjectablesFromModules(di, [serveSources]),
  dependencies: [clusterSourceFeature, computedChannelFeature, utilityFeature],
});
