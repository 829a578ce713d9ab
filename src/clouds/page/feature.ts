import { awsEksEntityFeature } from "#clouds/aws/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";

/** Clusters of cloud providers, in every window. */
export const cloudsFeatureForPage = getFeature({
  id: "clouds-for-page",
  register: () => {},
  dependencies: [awsEksEntityFeature],
});
