/*
 * Puts main's access to the platform into the container: the maker of clients, the shared client
 * and the handlers that answer windows. Its dependencies bring what those inject, such as timers,
 * tokens and the proxy agent.
 */
import { ostrelIdMainFeature } from "#account/tokens/main/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { pacProxyAgentFeature } from "#settings/proxies/main/feature.ts";
import { ostrelPlatformClientCommonFeature } from "../feature.ts";
import * as answerWindows from "./answer-windows.ts";
import * as createClient from "./create-client.ts";

/** Asks the platform, for main and for windows. */
export const ostrelPlatformClientMainFeature = getFeature({
  id: "ostrel-platform-client-main",
  register: (di) => {
    registerInjectablesFromModules(di, [answerWindows, createClient]);
    // The handlers are elements of an array rather than exports of their own, so they are spread
    // here; a new entry needs no change.
    di.register(...answerWindows.handlers);
  },
  dependencies: [
    messagingFeature,
    ostrelIdMainFeature,
    ostrelPlatformClientCommonFeature,
    pacProxyAgentFeature,
    timersFeature,
    varsFeature,
  ],
});
