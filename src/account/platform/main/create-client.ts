import {
  getUsableAccessTokenInjectionToken,
  ostrelPlatformConfigInjectionToken,
} from "#account/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { appUserAgentInjectionToken } from "#core/platform/contracts.ts";
import { configuredProxyAgentInjectionToken } from "#settings/proxies/main/contracts.ts";
import { ostrelPlatformClientInjectionToken } from "./contracts.ts";

export const ostrelPlatformClientInjectable = provide(
  ostrelPlatformClientInjectionToken,
  async (di) => {
    // Only who is signed in needs it, and its libraries take time to load.
    const { OstrelPlatformClient } = await import("./ostrel-platform-client.ts");
    const { apiEndpointURL, frontendURL, keyCloakRealm } = di.inject(
      ostrelPlatformConfigInjectionToken,
    );
    const agent = di.inject(configuredProxyAgentInjectionToken);

    return new OstrelPlatformClient({
      apiEndpointAddress: apiEndpointURL,
      keyCloakAddress: frontendURL,
      keycloakRealm: keyCloakRealm,
      getAccessToken: di.inject(getUsableAccessTokenInjectionToken),
      httpAgent: agent,
      httpsAgent: agent,
      // The agent knows the proxies.
      proxyConfigs: false,
      defaultHeaders: { "user-agent": di.inject(appUserAgentInjectionToken) },
    });
  },
);
