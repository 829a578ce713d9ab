import { ostrelPlatformConfigFeature } from "#account/configuration/feature.ts";
import { ostrelIdWindowFeature } from "#account/tokens/page/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";

/** The user's account with the platform, in every window. */
export const accountFeatureForPage = getFeature({
  id: "account-for-page",
  register: () => {},
  dependencies: [ostrelPlatformConfigFeature, ostrelIdWindowFeature],
});
