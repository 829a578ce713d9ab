/*
 * Brings the survey on adding a first cluster into a window by registering what the module beside
 * it exports; the stored flag, the survey display and the promise wrapper rest on the three
 * dependencies.
 */
import { surveyRendererFeature } from "#account/surveys/page/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import * as firstCluster from "./first-cluster.ts";

/** Asks who adds his first cluster how that goes. */
export const clusterOnboardingHelpFeature = getFeature({
  id: "cluster-onboarding-help",
  register: (di) => registerInjectablesFromModules(di, [firstCluster]),
  dependencies: [persistedStateFeature, surveyRendererFeature, utilityFeature],
});
