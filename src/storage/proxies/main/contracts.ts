import type { Agent } from "node:http";
import { getInjectionToken2 } from "#core/container/injection-token.ts";

/**
 * For HTTP clients that take an agent, both for plain and for secure addresses. It goes through the user's
 * proxy, or the system's, and trusts the user's certificate authorities. `fetch` does so by itself.
 */
export const configuredProxyAgentInjectionToken = getInjectionToken2<() => Agent>({
  id: "configured-proxy-agent",
  cardinality: "one",
})();
