/*
 * Makes Google sign-in available in the container: it registers what its four modules export and
 * names the features that those modules draw on for the browser, timers, logs, telemetry and the
 * local server.
 */
import { gkeEntityFeature } from "#clouds/google/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { electronFeature } from "#core/desktop-operations/feature.ts";
import { httpServerFeature } from "#core/http-server/main/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { pacProxyAgentFeature } from "#settings/proxies/main/feature.ts";
import * as client from "./client.ts";
import * as flow from "./flow.ts";
import * as loopbackServer from "./loopback-server.ts";
import * as signIn from "./sign-in.ts";

/** Signs users in to Google. */
export const gkeSignInFeature = getFeature({
  id: "gke-sign-in",
  // Whole module namespaces are passed, so a further module of this folder has to be added to the
  // array for its injectables to be registered.
  register: (di) => registerInjectablesFromModules(di, [client, flow, loopbackServer, signIn]),
  dependencies: [
    electronFeature,
    gkeEntityFeature,
    httpServerFeature,
    loggerFeature,
    pacProxyAgentFeature,
    tellingTelemetryFeature,
    timersFeature,
  ],
});
