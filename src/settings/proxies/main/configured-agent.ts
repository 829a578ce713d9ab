import {
  getInjectable,
  getKeyedSingletonCompositeKey,
  lifecycleEnum,
  make,
  provide,
} from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import { allowUntrustedCAsUserPreferenceInjectionToken } from "#settings/user-preferences/contracts.ts";
import { getCAsInjectionToken } from "#storage/certificates/contracts.ts";
import {
  httpsProxyUserPreferenceInjectionToken,
  resolveSystemProxyInjectionToken,
} from "../contracts.ts";
import { configuredProxyAgentInjectionToken, pacProxyAgentInjectionToken } from "./contracts.ts";
import { PacProxyAgent, type PacProxyAgentOptions } from "./pac-proxy-agent.ts";
import { getProxyWithLoginInjectable } from "./system-proxy.ts";

export const cachedCAsInjectable = make("cached-cas", (di) => {
  const getCAs = di.inject(getCAsInjectionToken);
  let kept: readonly string[] | undefined;

  return {
    get: async () => {
      kept ??= await getCAs();

      // With an empty list, connections would trust nobody.
      return kept?.length ? kept : undefined;
    },
    invalidate: () => {
      kept = undefined;
    },
  };
});

export const rejectUnauthorizedInjectable = make("reject-unauthorized", (di) => {
  const allowUntrustedCAs = di.inject(allowUntrustedCAsUserPreferenceInjectionToken);

  return async () => !allowUntrustedCAs.get();
});

export const pacProxyAgentInjectable = getInjectable({
  id: "pac-proxy-agent",
  injectionToken: pacProxyAgentInjectionToken,
  lifecycle: lifecycleEnum.keyedSingleton({
    getInstanceKey: (_di, options: PacProxyAgentOptions) =>
      getKeyedSingletonCompositeKey(
        options.ca,
        options.cacheTTL,
        options.userProxyUrl,
        isDefined(options.getLazyCa),
        isDefined(options.getLazyUserProxyUrl),
        isDefined(options.getLazyRejectUnauthorized),
      ),
  }),
  instantiate: (di, options) =>
    new PacProxyAgent(
      {
        getProxyString: di.inject(resolveSystemProxyInjectionToken),
        getProxyForUrl: di.inject(getProxyWithLoginInjectable),
      },
      { getLazyRejectUnauthorized: di.inject(rejectUnauthorizedInjectable), ...options },
      { logWarning: di.inject(logWarningInjectionToken) },
    ),
});

export const configuredProxyAgentInjectable = provide(configuredProxyAgentInjectionToken, (di) =>
  di.inject(pacProxyAgentInjectionToken, {
    getLazyCa: di.inject(cachedCAsInjectable).get,
    getLazyUserProxyUrl: async () =>
      (await di.inject(httpsProxyUserPreferenceInjectionToken)).get(),
  }),
);
