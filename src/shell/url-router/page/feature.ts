import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { urlRouterFeature } from "../feature.ts";
import * as openAddresses from "./open-addresses.tsx";

/** Lets the application window act on the addresses that main hands on. */
export const urlRouterRendererFeature = getFeature({
  id: "url-router-renderer",
  register: (di) => registerInjectablesFromModules(di, [openAddresses]),
  dependencies: [applicationFeature, messagingFeature, urlRouterFeature],
});
