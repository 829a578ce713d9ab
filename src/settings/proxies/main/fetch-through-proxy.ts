import { once } from "es-toolkit";
import { instantiationDecoratorToken } from "#core/container/extension-tokens.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { legacyFetchInjectable } from "#core/fetch/contracts.ts";
import { configuredProxyAgentInjectionToken } from "./contracts.ts";

/** Windows let main make their requests, so these go the same ways. */
export const fetchThroughProxyInjectable = getInjectable({
  id: "fetch-through-proxy",
  injectionToken: instantiationDecoratorToken.for(legacyFetchInjectable),
  instantiate: () => (instantiate) => (di) => {
    const request = instantiate(di);
    const agent = di.inject(configuredProxyAgentInjectionToken);

    const getDispatcher = once(async () => {
      // A quarter of a second that the start of the application can do without.
      const { createRoutingDispatcher } = await import("./dispatchers.ts");

      return createRoutingDispatcher((origin) => agent.findRoute(origin));
    });

    return async (address, { agent: ownAgent, ...init } = {}) => {
      const dispatcher = ownAgent
        ? (await import("./dispatchers.ts")).getDispatcherOfAgent(ownAgent)
        : await getDispatcher();

      return request(address, { dispatcher, ...init } as RequestInit);
    };
  },
});
