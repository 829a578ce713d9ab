/*
 * Registers the table of routes and the router token over it, which main and the application
 * window both build on.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { ostrelProtocolRouterInjectable, ostrelProtocolRoutesInjectable } from "./routes.ts";

export const urlRouterFeature = getFeature({
  id: "url-router",
  register: (di) => di.register(ostrelProtocolRoutesInjectable, ostrelProtocolRouterInjectable),
  dependencies: [loggerFeature],
});
