/*
 * Collects what a page needs to show terminals: the views, the mirrors, the sessions and the
 * transport to the main process. The features it depends on bring the emulator, messaging,
 * computed channels and sub-windows, among others.
 */
import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { userShellFeature } from "#settings/login-shell/feature.ts";
import { subWindowRendererFeature } from "#shell/sub-windows/page/feature.ts";
import { terminalEmulatorFeature } from "#terminal/emulator/page/feature.ts";
import * as mirror from "./mirror.tsx";
import * as sessionsElsewhere from "./sessions-elsewhere.ts";
import * as showTerminal from "./show-terminal.ts";
import * as terminalSessions from "./terminal-sessions.ts";
import * as terminalView from "./terminal-view.tsx";
import * as transportClient from "./transport-client.ts";

/** Shows the terminals that any feature can open. */
export const terminalInGeneralRendererFeature = getFeature({
  id: "terminal-in-general-renderer",
  // Each module is passed whole. A new module with injectables has to be imported and added to
  // this list, or this feature doesn't register them.
  register: (di) =>
    registerInjectablesFromModules(di, [
      mirror,
      sessionsElsewhere,
      showTerminal,
      terminalSessions,
      terminalView,
      transportClient,
    ]),
  dependencies: [
    applicationFeature,
    computedChannelFeature,
    loggerFeature,
    messagingFeature,
    subWindowRendererFeature,
    terminalEmulatorFeature,
    userShellFeature,
  ],
});
