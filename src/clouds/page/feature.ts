/*
 * Gathers the page features of AWS, Azure, Google and Torvik under one feature, so that a window
 * needs to name only this one.
 */
import { awsProfileNavigatorNodeFeature } from "#clouds/aws/profiles/page/feature.ts";
import { azureAksConnectorFeature } from "#clouds/azure/organizations/page/feature.ts";
import { gkeRendererFeature } from "#clouds/google/projects/page/feature.ts";
import { torvikRendererFeature } from "#clouds/torvik/page/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";

/** Clusters of cloud providers, in every window. */
export const cloudsFeatureForPage = getFeature({
  id: "clouds-for-page",
  // Empty, because the dependencies bring everything.
  register: () => {},
  dependencies: [
    awsProfileNavigatorNodeFeature,
    azureAksConnectorFeature,
    gkeRendererFeature,
    torvikRendererFeature,
  ],
});
