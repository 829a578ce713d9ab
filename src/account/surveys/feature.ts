/*
 * Registers the stored setting that says whether surveys are allowed, along with the storage
 * features it depends on. The page's feature depends on this one, since its modules read and
 * change that setting.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { migrateExtensionStoreFeature } from "#storage/extension-store/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { migrationsFeature } from "#storage/persisted-state/migrations/feature.ts";
import * as setting from "./setting.ts";

/** Whether the user allows surveys. */
export const surveyFeature = getFeature({
  id: "survey-feature",
  register: (di) => registerInjectablesFromModules(di, [setting]),
  dependencies: [migrateExtensionStoreFeature, migrationsFeature, persistedStateFeature],
});
