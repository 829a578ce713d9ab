import { getFeature } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { httpsProxyUserPreferencesFeature } from "#settings/proxies/feature.ts";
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
import {
  httpsProxyMigrationInjectable,
  takeOverHttpsProxyInjectable,
} from "./take-over-https-proxy.ts";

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
      takeOverHttpsProxyInjectable,
      httpsProxyMigrationInjectable,
    ),
  dependencies: [
    persistentStorageFeature,
    httpsProxyUserPreferencesFeature,
    timersFeature,
    loggerFeature,
    varsFeature,
  ],
});
