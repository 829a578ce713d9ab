/*
 * Registers what the appearance module exports, and names the cluster source feature as a
 * dependency since names and colours belong to its clusters.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { clusterSourceFeature } from "#kube/clusters/records/feature.ts";
import * as appearance from "./appearance.ts";

/** The colours, images and names of clusters. */
export const clusterAppearanceStateFeature = getFeature({
  id: "cluster-appearance-state",
  register: (di) => registerInjectablesFromModules(di, [appearance]),
  dependencies: [clusterSourceFeature],
});
