import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { urlRouterFeature } from "../feature.ts";
import * as addresses from "./addresses.ts";
import * as routeAddress from "./route-address.ts";

/** Opens the addresses of our own scheme that the system hands to the application. */
export const urlRouterMainFeature = getFeature({
  id: "url-router-main",
  register: (di) => registerInjectablesFromModules(di, [addresses, routeAddress]),
  dependencies: [applicationFeature, utilityFeature, messagingFeature, urlRouterFeature],
});
