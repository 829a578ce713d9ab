import { getFeature } from "#core/container/features/feature.ts";
import { clusterAppearanceStateFeature } from "../feature.ts";
import { findDominantColourInjectable } from "./dominant-colour.ts";

/** Lets windows show a cluster in the colour of its image. */
export const clusterImageColourFeature = getFeature({
  id: "cluster-image-colour",
  register: (di) => di.register(findDominantColourInjectable),
  dependencies: [clusterAppearanceStateFeature],
});
