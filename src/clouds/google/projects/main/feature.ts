import { gkeEntitySourceFeature } from "#clouds/google/clusters/main/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as projects from "./projects.ts";

/** Adds and removes projects of Google Cloud, with those who have signed in for them. */
export const gkeMainFeature = getFeature({
  id: "gke-main-feature",
  register: (di) => registerInjectablesFromModules(di, [projects]),
  dependencies: [gkeEntitySourceFeature],
});
