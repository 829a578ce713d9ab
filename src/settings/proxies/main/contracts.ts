import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { PacProxyAgent, PacProxyAgentOptions } from "./pac-proxy-agent.ts";

/**
 * An agent for HTTP clients that take one, both for plain and for secure addresses. It goes through the user's
 * proxy, or the system's, and trusts the user's certificate authorities. `fetch` does so by itself.
 */
export const configuredProxyAgentInjectionToken =
  getServiceInjectionToken<PacProxyAgent>("configured-proxy-agent");

/** An agent that follows the system's proxies, and beyond that what it is told. */
export const pacProxyAgentInjectionToken = getInjectionToken2<
  (options: PacProxyAgentOptions) => PacProxyAgent
>({ id: "pac-proxy-agent", cardinality: "one" })();
