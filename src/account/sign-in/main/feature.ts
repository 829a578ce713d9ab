/*
 * Puts together main's part of signing in: the local server to which the browser returns, the
 * exchange with the identity server, and the modules that start the authentication and provide
 * substitutes. The dependencies bring in what these inject, such as the platform's configuration,
 * the machine id, logging, fetching and the HTTP server, so they have to be registered along with
 * this feature.
 */
import { ostrelPlatformConfigFeature } from "#account/configuration/feature.ts";
import { ostrelIdMainFeature } from "#account/tokens/main/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { electronFeature } from "#core/desktop-operations/feature.ts";
import { fetchFeature } from "#core/fetch/feature.ts";
import { httpServerFeature } from "#core/http-server/main/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { pacProxyAgentFeature } from "#settings/proxies/main/feature.ts";
import { machineIdMainFeature } from "#storage/machine-id/main/feature.ts";
import * as callbackServer from "./callback-server.ts";
import * as identityServer from "./identity-server.ts";
import * as startAuthentication from "./start-authentication.ts";
import * as substitutes from "./substitutes.ts";

/** Signs users in to the platform. */
export const ostrelIdAuthMainFeature = getFeature({
  id: "ostrel-id-auth",
  register: (di) =>
    registerInjectablesFromModules(di, [
      callbackServer,
      identityServer,
      startAuthentication,
      substitutes,
    ]),
  dependencies: [
    electronFeature,
    fetchFeature,
    httpServerFeature,
    loggerFeature,
    machineIdMainFeature,
    ostrelIdMainFeature,
    ostrelPlatformConfigFeature,
    pacProxyAgentFeature,
  ],
});
