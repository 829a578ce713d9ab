import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { aiToolDrivingPreferencesFeature } from "../feature.ts";
import * as driveWindow from "./drive-window.ts";
import * as leaveKeyboardToUser from "./leave-keyboard-to-user.ts";
import * as offeredAnywhere from "./offered-anywhere.ts";

/** Does in windows what an AI tool wants to, as long as the user lets it. */
export const aiToolDrivingMainFeature = getFeature({
  id: "ai-tool-driving-main",
  register: (di) =>
    registerInjectablesFromModules(di, [driveWindow, leaveKeyboardToUser, offeredAnywhere]),
  dependencies: [aiToolDrivingPreferencesFeature, computedChannelFeature, messagingFeature],
});
