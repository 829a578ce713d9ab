/*
 * Gathers the main-process features of AWS, Azure, Google and Torvik under one feature, so that
 * whoever starts the main process needs to name only this one. A further provider joins by being
 * added to the dependencies.
 */
import { awsEksCliCommandsFeature } from "#clouds/aws/clusters/main/feature.ts";
import { awsProfilesFeature } from "#clouds/aws/profiles/main/feature.ts";
import { telemetryForAwsEks } from "#clouds/aws/usage-reports/main/feature.ts";
import { azureAksCliCommandsFeature } from "#clouds/azure/clusters/main/feature.ts";
import { azureAKSMainFeature } from "#clouds/azure/organizations/main/feature.ts";
import { gkeCliCommandsFeature } from "#clouds/google/clusters/main/feature.ts";
import { gkeMainFeature } from "#clouds/google/projects/main/feature.ts";
import { torvikMainFeature } from "#clouds/torvik/main/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";

/** Clusters of cloud providers, in the main process. */
export const cloudsFeatureForMain = getFeature({
  id: "clouds-for-main",
  // Has nothing of its own to register; all it brings comes through the dependencies.
  register: () => {},
  dependencies: [
    awsEksCliCommandsFeature,
    awsProfilesFeature,
    azureAksCliCommandsFeature,
    azureAKSMainFeature,
    gkeCliCommandsFeature,
    gkeMainFeature,
    telemetryForAwsEks,
    torvikMainFeature,
  ],
});
