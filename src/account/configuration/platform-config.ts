/*
 * Builds the platform's configuration from build settings. The build environment first chooses
 * which settings are read, then fixed values and addresses derived from the frontend's are added.
 * One injectable does this for an environment that the caller names, and the other calls it with
 * the environment of this build.
 */
import {
  getPlatformConfigForEnvironmentInjectionToken,
  ostrelPlatformConfigInjectionToken,
  type PlatformConfig,
} from "#account/contracts.ts";
import { ostrelBuildEnvironmentInjectionToken } from "#core/application/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { type BuildSettingName, buildSettingInjectionToken } from "#core/platform/contracts.ts";

type Addresses = Pick<
  PlatformConfig,
  "apiEndpointURL" | "keyCloakURL" | "frontendURL" | "orvexAiGatewayURL"
>;

type ReadSetting = (name: BuildSettingName) => string;

/** What has no address has no path either. */
const withPath = (address: string, path: string) => address && `${address}${path}`;

/**
 * Reads only the settings of the chosen environment. Locally a single server stands for all four
 * addresses.
 */
const getAddresses = (read: ReadSetting, environment: string): Addresses => {
  if (environment === "local") {
    const server = read("OSTREL_PLATFORM_LOCAL");

    return {
      apiEndpointURL: withPath(server, "/api"),
      keyCloakURL: withPath(server, "/auth"),
      frontendURL: server,
      orvexAiGatewayURL: server,
    };
  }

  // For "development" the first name read is OSTREL_STAGING_PLATFORM_API, for "production" or an
  // unknown name OSTREL_PLATFORM_API. The constant type lets the compiler check the composed names
  // against the known settings.
  const prefix =
    environment === "development" ? ("OSTREL_STAGING_PLATFORM" as const) : "OSTREL_PLATFORM";

  return {
    apiEndpointURL: read(`${prefix}_API`),
    keyCloakURL: read(`${prefix}_IDENTITY`),
    frontendURL: read(`${prefix}_FRONTEND`),
    orvexAiGatewayURL: withPath(read(`${prefix}_AI_GATEWAY`), "/v1"),
  };
};

/** The platform of a build environment. Any other than "development" and "local" is that of users. */
export const getConfigForEnv = (read: ReadSetting, environment: string): PlatformConfig => ({
  ...getAddresses(read, environment),
  keyCloakClientId: "ostrel-extension",
  keyCloakRealm: "vovuraVarev",
  customFrontendSignInPath: "/auth/",
  // This and the next getter derive from the frontend's address, not from keyCloakURL. A frontend
  // at F gives F/auth here and F/auth/realms/vovuraVarev as the issuer, while an empty one leaves
  // both empty.
  get keyCloakAuthURL() {
    return withPath(this.frontendURL, "/auth");
  },
  get tokenIssuerURL() {
    return withPath(this.keyCloakAuthURL, `/realms/${this.keyCloakRealm}`);
  },
  checkStatusEveryMs: 20_000,
  extensionAuditsURL: withPath(read("OSTREL_EXTENSION_AUDITS"), "/extensions/audited.json"),
});

export const getPlatformConfigForEnvironmentInjectable = provide(
  getPlatformConfigForEnvironmentInjectionToken,
  (di) => (environment) =>
    getConfigForEnv((name) => di.inject(buildSettingInjectionToken, name), environment),
);

/**
 * Only a missing environment becomes "production"; any other text passes through unchanged.
 */
export const getOstrelEnv = (environment?: string): string => environment ?? "production";

export const ostrelPlatformConfigInjectable = provide(ostrelPlatformConfigInjectionToken, (di) =>
  di.inject(getPlatformConfigForEnvironmentInjectionToken)(
    getOstrelEnv(di.inject(ostrelBuildEnvironmentInjectionToken)),
  ),
);
