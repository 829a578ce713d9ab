import { ostrelPlatformConfigFeature } from "#account/configuration/feature.ts";
import { permissionsFeature } from "#account/permissions/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";

/** The configuration and the rules of the platform, which every process knows without asking it. */
export const ostrelPlatformClientCommonFeature = getFeature({
  id: "ostrel-platform-client-common",
  register: () => {},
  dependencies: [applicationFeature, ostrelPlatformConfigFeature, permissionsFeature],
});
