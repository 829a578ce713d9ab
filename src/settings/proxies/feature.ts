import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { migrationsFeature } from "#storage/persisted-state/migrations/feature.ts";
import { resolveSystemProxyInjectionToken } from "./contracts.ts";
import * as httpsProxyPreference from "./https-proxy-preference.ts";

/** The proxy that the user has set for the application. */
export const httpsProxyUserPreferencesFeature = getFeature({
  id: "https-proxy-user-preferences",
  register: (di) => registerInjectablesFromModules(di, [httpsProxyPreference]),
  dependencies: [persistedStateFeature, migrationsFeature],
});

/** Tells how the system wants an address to be reached. Main finds out. */
export const systemProxyFeature = getFeature({
  id: "system-proxy",
  register: (di) => di.register(resolveSystemProxyInjectionToken),
});
