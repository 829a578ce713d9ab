import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { userPreferencesFeature } from "#settings/user-preferences/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { migrationsFeature } from "#storage/persisted-state/migrations/feature.ts";
import { resolveSystemProxyInjectionToken } from "./contracts.ts";
import * as httpsProxyPreference from "./https-proxy-preference.ts";
import * as takeOverHttpsProxy from "./take-over-https-proxy.ts";

/** The proxy that the user has set for the application. */
export const httpsProxyUserPreferencesFeature = getFeature({
  id: "https-proxy-user-preferences",
  register: (di) => registerInjectablesFromModules(di, [httpsProxyPreference]),
  dependencies: [persistedStateFeature, migrationsFeature],
});

/** Takes over the proxy that older versions kept among the preferences. */
export const httpsProxyMigrationFeature = getFeature({
  id: "https-proxy-migration",
  register: (di) => registerInjectablesFromModules(di, [takeOverHttpsProxy]),
  dependencies: [
    httpsProxyUserPreferencesFeature,
    loggerFeature,
    timersFeature,
    userPreferencesFeature,
  ],
});

/** Tells how the system wants an address to be reached. Main finds out. */
export const systemProxyFeature = getFeature({
  id: "system-proxy",
  register: (di) => di.register(resolveSystemProxyInjectionToken),
});
