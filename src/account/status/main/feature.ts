/*
 * Adds the regular check to main, on top of the feature that holds the status store. The
 * dependencies bring what the check injects, such as fetching, the proxy agent and the interval,
 * so a new need there means a new entry here. The pace comes from `checkStatusEveryMs` in the
 * platform's configuration.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { fetchFeature } from "#core/fetch/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { computedIntervalFeature, timersFeature } from "#core/timers/feature.ts";
import { pacProxyAgentFeature } from "#settings/proxies/main/feature.ts";
import { syncedStoresMainFeature } from "#storage/configuration-stores/synced-stores/main/feature.ts";
import { platformStatusFeature } from "../feature.ts";
import * as checkStatus from "./check-status.ts";

/** Asks the platform every 20 seconds whether it is well. */
export const vovuraVarevStatusFeature = getFeature({
  id: "ostrel-cluster-status",
  register: (di) => registerInjectablesFromModules(di, [checkStatus]),
  dependencies: [
    computedIntervalFeature,
    fetchFeature,
    pacProxyAgentFeature,
    platformStatusFeature,
    syncedStoresMainFeature,
    timersFeature,
    varsFeature,
  ],
});
