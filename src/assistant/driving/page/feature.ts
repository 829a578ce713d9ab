/*
 * Bundles the modules of this folder that export injectables into one feature, together with the
 * features they build on. Registration takes each module whole, as a namespace import, while plain
 * helpers such as the guides, the key table and the peek controller are left out, because the
 * modules that use them import them directly. The dependencies name what has to be there for the
 * injected tokens to resolve, for example messaging for the channel requests and the window root
 * for the indicator.
 */
import { aiToolsFeature } from "#assistant/ai-tools/page/feature.ts";
import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { windowMessagingRendererFeature } from "#shell/window-messaging/page/feature.ts";
import { fsWindowFeature } from "#storage/file-system/page/feature.ts";
import { terminalInGeneralRendererFeature } from "#terminal/general-terminals/page/feature.ts";
import { historyFeature } from "#workspace/navigation/history/page/feature.ts";
import { notificationsFeature } from "#workspace/notifications/page/feature.ts";
import { preferencesFeature } from "#workspace/preferences/page/feature.ts";
import { reactApplicationFeature } from "#workspace/window-root/page/feature.ts";
import { aiToolDrivingPreferencesFeature } from "../feature.ts";
import * as click from "./click.ts";
import * as conclusion from "./conclusion.ts";
import * as cues from "./cues.ts";
import * as drive from "./drive.ts";
import * as indicator from "./indicator.tsx";
import * as keyboard from "./keyboard.ts";
import * as moving from "./moving.ts";
import * as preferenceBlock from "./preference-block.tsx";
import * as seeing from "./seeing.ts";
import * as stylesheets from "./stylesheets.ts";
import * as turns from "./turns.ts";
import * as view from "./view.ts";
import * as wayBack from "./way-back.ts";

/** Lets AI tools see and drive the windows in turns, as long as the user lets them, and shows him what they do. */
export const aiToolDrivingFeature = getFeature({
  id: "ai-tool-driving",
  // A new module with an injectable has to be imported above and listed here, or its injectable is
  // not registered by this feature. A module that belongs to another feature goes among the
  // dependencies instead, through that feature.
  register: (di) =>
    registerInjectablesFromModules(di, [
      click,
      conclusion,
      cues,
      drive,
      indicator,
      keyboard,
      moving,
      preferenceBlock,
      seeing,
      stylesheets,
      turns,
      view,
      wayBack,
    ]),
  dependencies: [
    aiToolDrivingPreferencesFeature,
    aiToolsFeature,
    computedChannelFeature,
    fsWindowFeature,
    historyFeature,
    messagingFeature,
    notificationsFeature,
    preferencesFeature,
    reactApplicationFeature,
    tellingTelemetryFeature,
    terminalInGeneralRendererFeature,
    timersFeature,
    windowMessagingRendererFeature,
  ],
});
