/*
 * Adds to the common account feature what the main process alone does: opening the store, keeping
 * its tokens fresh and watching the network.
 */
import { ostrelPlatformConfigFeature } from "#account/configuration/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { electronMainFeature } from "#core/desktop-operations/main/feature.ts";
import { fetchFeature } from "#core/fetch/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { pacProxyAgentFeature } from "#settings/proxies/main/feature.ts";
import { syncedStoresMainFeature } from "#storage/configuration-stores/synced-stores/main/feature.ts";
import { ostrelIdFeature } from "../feature.ts";
import * as delayUntilHope from "./delay-until-hope.ts";
import * as keepFresh from "./keep-fresh.ts";
import * as networkStatus from "./network-status.ts";
import * as openStore from "./open-store.ts";

/** Keeps the tokens of the signed-in user. */
export const ostrelIdMainFeature = getFeature({
  id: "ostrel-id-main",
  // These modules inject the store's box and the claims that the common account feature registers,
  // which is why it stands among the dependencies. The others supply, for instance, the fetching,
  // the timers and the proxy agent that refreshing needs.
  register: (di) =>
    registerInjectablesFromModules(di, [delayUntilHope, keepFresh, networkStatus, openStore]),
  dependencies: [
    electronMainFeature,
    fetchFeature,
    loggerFeature,
    ostrelIdFeature,
    ostrelPlatformConfigFeature,
    pacProxyAgentFeature,
    syncedStoresMainFeature,
    timersFeature,
  ],
});
