import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { dynamicFeaturesFeature } from "#extensions/runtime/page/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { preferencesFeature } from "#workspace/preferences/page/feature.ts";
import * as preferencesPage from "./preferences-page.tsx";
import * as store from "./store.ts";

/** Keeps the extensions that were installed from this computer, and loads them in every window. */
export const installedExtensionsFeature = getFeature({
  id: "installed-extensions",
  register: (di) => registerInjectablesFromModules(di, [preferencesPage, store]),
  dependencies: [dynamicFeaturesFeature, persistedStateFeature, preferencesFeature],
});
