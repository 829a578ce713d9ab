/*
 * Serves the controls with one computed channel and three request listeners, all registered for
 * the application window. The channel tells whether a session has a running conversation and what
 * its tool is called. The requests start a conversation that has a tab, continue one in an
 * external terminal, or open the preferences where that terminal is chosen. The last two also look
 * at which window asked.
 */
import { computed } from "mobx";
import {
  askAiConversationOfTerminalChannel,
  resumeAskAiConversationExternallyChannel,
  runAskAiConversationOfTerminalChannel,
  showWhereExternalTerminalIsChosenChannel,
} from "#core/ask-ai/contracts.ts";
import { focusWindowInjectionToken } from "#shell/sub-windows/layouts/contracts.ts";
import {
  applicationWindowId,
  getWindowComputedChannelProviderInjectableBunch,
  getWindowRequestListenerInjectableBunch,
  isApplicationWindow,
} from "#shell/window-messaging/contracts.ts";
import {
  externalTerminalCommandSectionId,
  externalToolsPreferencePageId,
} from "#workspace/ai-tools/contracts.ts";
import { showPreferencesInjectionToken } from "#workspace/preferences/contracts.ts";
import {
  openConversationExternallyInjectable,
  toolNameOfSessionInjectable,
} from "./continue-externally.ts";
import { askAiTabsInjectable, startConversationOfTabInjectable } from "./conversation.tsx";
import { runningAskAiConversationsInjectable } from "./conversations.ts";

// What the application window does for the controls of a conversation, in whatever window they are

const windows = ["application"] as const;

export const conversationOfTerminalProvider = getWindowComputedChannelProviderInjectableBunch({
  id: "ask-ai-conversation-of-terminal",
  channel: askAiConversationOfTerminalChannel,
  windows,
  provide: {
    instantiate: (di) => () => (sessionId) => {
      const findToolName = di.inject(toolNameOfSessionInjectable)();
      const conversations = di.inject(runningAskAiConversationsInjectable)();

      // Follows the observable list, so the value appears when the session is remembered and
      // becomes undefined when it is forgotten. A running conversation whose tool has no known
      // name still gets a value, with a general name, since undefined would mean that there is no
      // conversation.
      return computed(() =>
        conversations.all.get().some(({ terminalSessionId }) => terminalSessionId === sessionId)
          ? { toolName: findToolName(sessionId) ?? "The AI tool" }
          : undefined,
      );
    },
  },
});

/** Runs the conversation of a terminal. After a restart, only the window that shows it knows of it. */
export const runConversationListener = getWindowRequestListenerInjectableBunch({
  id: "run-ask-ai-conversation-of-terminal",
  channel: runAskAiConversationOfTerminalChannel,
  windows,
  handler: {
    instantiate:
      (di) =>
      () =>
      async ({ sessionId }) => {
        const conversations = di.inject(runningAskAiConversationsInjectable)();
        const tabs = await di.inject(askAiTabsInjectable)().promise();

        // Both tests are needed: a session without a tab has nothing here to start it from, and
        // one whose cluster is known was established already, so a repeated request does nothing.
        // The cluster is looked up after the tabs were waited for, so a conversation that was
        // remembered in the meantime is noticed.
        if (tabs.has(sessionId) && conversations.clusterOf(sessionId) === undefined) {
          await di.inject(startConversationOfTabInjectable)()(sessionId);
        }
      },
  },
});

export const resumeExternallyListener = getWindowRequestListenerInjectableBunch({
  id: "resume-ask-ai-conversation-externally",
  channel: resumeAskAiConversationExternallyChannel,
  windows,
  handler: {
    // The asking window tells where the user clicked: in the toolbar of a terminal within the
    // application window, or in that of a terminal window.
    instantiate:
      (di) =>
      () =>
      ({ sessionId }, from) =>
        di.inject(openConversationExternallyInjectable)()({
          sessionId,
          uiOrigin: isApplicationWindow(from) ? "terminal-toolbar" : "terminal-window-toolbar",
        }),
  },
});

export const showExternalTerminalSettingListener = getWindowRequestListenerInjectableBunch({
  id: "show-where-external-terminal-is-chosen",
  channel: showWhereExternalTerminalIsChosenChannel,
  windows,
  handler: {
    consumptions: [focusWindowInjectionToken, showPreferencesInjectionToken],
    // A user who asks from another window would not see what happens in this one, so the
    // application window is focused first. The preferences are then opened at the section of the
    // external terminal, not just at their page.
    instantiate: (di) => () => async (_request, from) => {
      if (!isApplicationWindow(from)) {
        await di.inject(focusWindowInjectionToken)()(applicationWindowId);
      }

      await di.inject(showPreferencesInjectionToken)()(
        externalToolsPreferencePageId,
        externalTerminalCommandSectionId,
      );
    },
  },
});
