/*
 * Registers the maker of migrations that carry a setting over from an extension's old store,
 * together with the features it depends on. The user data folder, the joining of paths and the
 * reading of JSON are all injected, so they must be registered too.
 */
import { appPathsFeature } from "#core/application-paths/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { fsFeature } from "#storage/file-system/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { migrationsFeature } from "#storage/persisted-state/migrations/feature.ts";
import { getStoreMigrationInjectable } from "./store-migration.ts";

export const migrateExtensionStoreFeature = getFeature({
  id: "migrate-extension-store",
  register: (di) => di.register(getStoreMigrationInjectable),
  dependencies: [
    appPathsFeature,
    fsFeature,
    loggerFeature,
    migrationsFeature,
    persistedStateFeature,
    utilityFeature,
  ],
});
