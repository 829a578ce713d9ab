import {
  getUsableAccessTokenInjectionToken,
  ostrelPlatformConfigInjectionToken,
} from "#account/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import { appUserAgentInjectionToken } from "#core/platform/contracts.ts";
import { configuredProxyAgentInjectionToken } from "#settings/proxies/main/contracts.ts";
import { ostrelPlatformClientInjectionToken } from "./contracts.ts";

/** A client that asks for nothing more once the signal aborts, though it may have waited for tokens until then. */
export const createPlatformClientInjectable = make(
  "create-platform-client",
  (di) => async (signal?: AbortSignal) => {
    // Only who is signed in needs it, and its libraries take time to load.
    const { OstrelPlatformClient } = await import("./ostrel-platform-client.ts");
    const { apiEndpointURL, frontendURL, keyCloakRealm } = di.inject(
      ostrelPlatformConfigInjectionToken,
    );
    const getAccessToken = di.inject(getUsableAccessTokenInjectionToken);
    const agent = di.inject(configuredProxyAgentInjectionToken);

    return new OstrelPlatformClient({
      apiEndpointAddress: apiEndpointURL,
      keyCloakAddress: frontendURL,
      keycloakRealm: keyCloakRealm,
      getAccessToken: async (url) => {
        const token = await getAccessToken(url);
        signal?.throwIfAborted();

        return token;
      },
      httpAgent: agent,
      httpsAgent: agent,
      // The agent knows the proxies.
      proxyConfigs: false,
      defaultHeaders: { "user-agent": di.inject(appUserAgentInjectionToken) },
    });
  },
);

export const ostrelPlatformClientInjectable = provide(ostrelPlatformClientInjectionToken, (di) =>
  di.inject(createPlatformClientInjectable)(),
);
