/*
 * Puts together the window's side of the support chat: fetching the chat token, the items in the
 * status bar and the chat itself. The modules are registered as a whole, so an injectable added to
 * one of them needs no change here. What it injects from elsewhere does: the feature that provides
 * it has to be among the dependencies, as those for fetching, the user's tokens and the frame are.
 */
import { ostrelPlatformConfigFeature } from "#account/configuration/feature.ts";
import { ostrelIdWindowFeature } from "#account/tokens/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { fetchFeature } from "#core/fetch/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { environmentVariablesFeature, varsFeature } from "#core/platform/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { strangersFramesFeature } from "#shell/strangers-frames/page/feature.ts";
import * as chatToken from "./chat-token.ts";
import * as statusBarItems from "./status-bar-items.tsx";
import * as supportChat from "./support-chat.ts";

/** Lets the user chat with support. */
export const supportFeature = getFeature({
  id: "support",
  register: (di) => registerInjectablesFromModules(di, [chatToken, statusBarItems, supportChat]),
  dependencies: [
    environmentVariablesFeature,
    fetchFeature,
    loggerFeature,
    messagingFeature,
    ostrelIdWindowFeature,
    ostrelPlatformConfigFeature,
    strangersFramesFeature,
    tellingTelemetryFeature,
    timersFeature,
    varsFeature,
  ],
});
