/*
 * Bundles the Argo, Flux and security features for windows under one id, so that a single
 * dependency pulls in all three.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { argoResourceFeature } from "#dashboards/gitops/page/argo/feature.ts";
import { fluxResourceFeature } from "#dashboards/gitops/page/flux/feature.ts";
import { securityCenterFeature } from "#dashboards/security/page/feature.ts";

/** Dashboards for GitOps and security, in every window. */
export const dashboardsFeatureForPage = getFeature({
  id: "dashboards-for-page",
  // Stays empty because the features below register what they need.
  register: () => {},
  dependencies: [argoResourceFeature, fluxResourceFeature, securityCenterFeature],
});
