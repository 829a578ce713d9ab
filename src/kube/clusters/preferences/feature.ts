/*
 * Registers the observables that hold preferences together with the modules for their file and for
 * the stored clusters. The dependencies serve the three modules taken together; persisted state,
 * for one, is needed by the kind of Prometheus.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { userPreferencesFeature } from "#settings/user-preferences/feature.ts";
import { persistentStorageFeature } from "#storage/configuration-stores/feature.ts";
import { localStorageFeature } from "#storage/local-storage/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import * as preferences from "./preferences.ts";
import * as storage from "./storage.ts";
import * as storedClusters from "./stored-clusters.ts";

/** Keeps what the user chooses for each cluster. */
export const clusterPreferencesFeature = getFeature({
  id: "cluster-preferences",
  // Two of the preferences also inject ensurePersistenceInjectionToken, which is provided by
  // clusterCommonFeature. That feature depends on this one, so it can't be listed below without a
  // cycle.
  register: (di) => registerInjectablesFromModules(di, [preferences, storage, storedClusters]),
  dependencies: [
    applicationFeature,
    localStorageFeature,
    loggerFeature,
    persistedStateFeature,
    persistentStorageFeature,
    timersFeature,
    userPreferencesFeature,
    varsFeature,
  ],
});
