/*
 * Gathers the injectables behind the preferences into one feature: their state, the values derived
 * from it, the persistent storage and the step that loads them. The file is read when that step
 * runs, before the application loads. Main builds on this with a feature of its own, which lists
 * this one as a dependency and adds migrations and the login item.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { persistentStorageFeature } from "#storage/configuration-stores/feature.ts";
import { preferences } from "./contracts.ts";
import { defaultSyncedKubeconfigsInjectable } from "./default-synced-kubeconfigs.ts";
import {
  allowUntrustedCAsUserPreference,
  downloadMirrorUrl,
  resetTheme,
} from "./derived-preferences.ts";
import { loadPreferencesInjectable } from "./load-preferences.ts";
import { userPreferencesPersistentStorage } from "./storage.ts";
import { storedPreferencesInjectable } from "./stored-preferences.ts";

/** The preferences of the user, the same in every process. */
export const userPreferencesFeature = getFeature({
  id: "user-preferences",
  register: (di) =>
    di.register(
      defaultSyncedKubeconfigsInjectable,
      preferences,
      allowUntrustedCAsUserPreference,
      downloadMirrorUrl,
      resetTheme,
      storedPreferencesInjectable,
      userPreferencesPersistentStorage,
      loadPreferencesInjectable,
    ),
  dependencies: [persistentStorageFeature, timersFeature, loggerFeature, varsFeature],
});
