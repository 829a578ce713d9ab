/*
 * Bundles the dashboard features of the main process under one id, so that whoever depends on it
 * gets them all through its dependencies.
 */
import { getFeature } from "#core/container/features/feature.ts";
import {
  argoNavigatorSourceFeature,
  fluxNavigatorSourceFeature,
} from "#dashboards/gitops/main/feature.ts";
import { registryMainFeature } from "#dashboards/registries/main/feature.ts";

/** Dashboards for GitOps and security, in the main process. */
export const dashboardsFeatureForMain = getFeature({
  id: "dashboards-for-main",
  // Nothing to add here, as the dependencies bring their own registrations.
  register: () => {},
  dependencies: [argoNavigatorSourceFeature, fluxNavigatorSourceFeature, registryMainFeature],
});
