import { instantiationDecoratorToken } from "#core/container/extension-tokens.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { legacyFetchInjectable } from "#core/fetch/contracts.ts";
import { configuredProxyAgentInjectionToken } from "./contracts.ts";
import { createRoutingDispatcher } from "./dispatchers.ts";

/** Windows let main make their requests, so these go the same ways. */
export const fetchThroughProxyInjectable = getInjectable2({
  id: "fetch-through-proxy",
  injectionToken: instantiationDecoratorToken.for(legacyFetchInjectable),
  instantiate: () => () => (instantiate) => (di) => {
    const request = instantiate(di);
    const agent = di.inject(configuredProxyAgentInjectionToken);
    const dispatcher = createRoutingDispatcher((origin) => agent.findRoute(origin));

    return (address, init) => request(address, { dispatcher, ...init } as RequestInit);
  },
});
