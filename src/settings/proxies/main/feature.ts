import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { fetchMainFeature } from "#core/fetch/main/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { environmentVariablesMainFeature } from "#core/platform/main/feature.ts";
import { sharedFunctionsMainFeature } from "#core/shared-functions/main/feature.ts";
import { userPreferencesFeature } from "#settings/user-preferences/feature.ts";
import { certificatesMainFeature } from "#storage/certificates/main/feature.ts";
import { httpsProxyMigrationFeature, systemProxyFeature } from "../feature.ts";
import * as configuredAgent from "./configured-agent.ts";
import * as fetchThroughProxy from "./fetch-through-proxy.ts";
import * as loadProxyScript from "./load-proxy-script.ts";
import * as substitutes from "./substitutes.ts";
import * as systemProxy from "./system-proxy.ts";
import * as takeOverHttpsProxy from "./take-over-https-proxy.ts";

/** Finds out which proxies the system wants to be used. */
export const systemProxyMainFeature = getFeature({
  id: "system-proxy-main",
  register: (di) => registerInjectablesFromModules(di, [loadProxyScript, substitutes, systemProxy]),
  dependencies: [
    systemProxyFeature,
    sharedFunctionsMainFeature,
    certificatesMainFeature,
    environmentVariablesMainFeature,
    loggerFeature,
  ],
});

/** Takes over the proxy that older versions kept elsewhere as the application starts. */
export const httpsProxyMigrationMainFeature = getFeature({
  id: "https-proxy-migration-main",
  register: (di) => registerInjectablesFromModules(di, [takeOverHttpsProxy]),
  dependencies: [httpsProxyMigrationFeature, utilityFeature],
});

/** Lets all requests of the application go through the proxies of the user or the system. */
export const pacProxyAgentFeature = getFeature({
  id: "pac-proxy-agent",
  register: (di) => registerInjectablesFromModules(di, [configuredAgent, fetchThroughProxy]),
  dependencies: [
    systemProxyMainFeature,
    certificatesMainFeature,
    httpsProxyMigrationMainFeature,
    userPreferencesFeature,
    fetchMainFeature,
    loggerFeature,
  ],
});
