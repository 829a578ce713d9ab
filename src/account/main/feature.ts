import { ostrelPlatformConfigFeature } from "#account/configuration/feature.ts";
import { ostrelIdAuthMainFeature } from "#account/sign-in/main/feature.ts";
import { ostrelIdMainFeature } from "#account/tokens/main/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";

/** The user's account with the platform, in the main process. */
export const accountFeatureForMain = getFeature({
  id: "account-for-main",
  register: () => {},
  dependencies: [ostrelPlatformConfigFeature, ostrelIdMainFeature, ostrelIdAuthMainFeature],
});
