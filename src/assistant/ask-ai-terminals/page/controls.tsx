/*
 * Puts the controls of an AI conversation into the toolbars of terminals. `Controls` knows its
 * conversation only through channels of the application window and sends its requests there, so
 * the same component works in that window and in a sub window. A session that the application
 * window doesn't name as a conversation gets no controls. `WindowButton` instead reads the stored
 * tabs directly and is added in the application window alone.
 */
import { computed } from "mobx";
import { observer } from "mobx-react";
import { useEffect } from "react";
import {
  aiToolDrivingOfConversationChannel,
  forUserAlone,
  setAiToolDrivingOfConversationChannel,
} from "#core/ai-tool-driving/contracts.ts";
import {
  askAiConversationOfTerminalChannel,
  resumeAskAiConversationExternallyChannel,
  runAskAiConversationOfTerminalChannel,
  showWhereExternalTerminalIsChosenChannel,
} from "#core/ask-ai/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { applicationWindowOnly, subWindowOnly } from "#core/container/window-only.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import {
  applicationWindowId,
  computedChannelOfWindowInjectionToken,
  requestFromWindowInjectionToken,
} from "#shell/window-messaging/contracts.ts";
import {
  type EveryTerminalToolbarItemProps,
  everyTerminalToolbarItemInjectionToken,
} from "#terminal/general-terminals/contracts.ts";
import { IconButton } from "#ui/components/buttons/icon-button.tsx";
import { Switch } from "#ui/components/controls/switch.tsx";
import { OpenInNewIcon, SettingsIcon, TerminalIcon } from "#ui/components/icons/named-icons.tsx";
import { Div } from "#ui/elements/elements.ts";
import { getTooltipProps } from "#ui/elements/plugins/tooltip.tsx";
import { askAiTabsInjectable } from "./conversation.tsx";
import { askAiWindow } from "./window.tsx";

/** The conversation of a terminal, as the application window tells of it: `null` while it tells nothing. */
export const conversationOfTerminalInjectable = getInjectable({
  id: "ask-ai-conversation-of-terminal-in-window",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // Follows two channels for one session id and joins them, so that a component has a single value
  // to observe.
  instantiate: (di, sessionId: string) => {
    const follow = di.inject(computedChannelOfWindowInjectionToken);
    const conversation = follow({
      of: applicationWindowId,
      channel: askAiConversationOfTerminalChannel,
      pendingValue: null,
    })(sessionId);
    // Stays `undefined` until the application window tells of it, which keeps the switch hidden.
    const driving = follow({
      of: applicationWindowId,
      channel: aiToolDrivingOfConversationChannel,
      pendingValue: undefined,
    })(sessionId);

    return computed(() => ({ conversation: conversation.get(), driving: driving.get() }));
  },
});

/** The warning that a user reads before he lets a tool at his windows. */
export const WhatAiToolDrivingDoes = ({ toolName }: { readonly toolName: string }) => (
  <Div $style={{ maxWidth: 320 }} $font={{ lineHeight: "normal" }}>
    {toolName} then sees the windows of Ostrel, and clicks and types in them as you do. You see each
    step, and can stop it at any time.
  </Div>
);

const Controls = observer(({ sessionId }: EveryTerminalToolbarItemProps) => {
  const { conversation, driving } = useInject(conversationOfTerminalInjectable, sessionId).get();
  const request = useInject(requestFromWindowInjectionToken);
  const showError = useInject(showErrorNotificationInjectionToken);
  // Compared with `null` itself, the pending value: any other value, even a falsy one, counts as a
  // sign that the application window answers.
  const isApplicationWindowOpen = conversation !== null;

  // Asks the application window to run the conversation, and asks again when that window returns
  // after a silence or the session changes. It has to stand above the early return below, because
  // React needs the same hooks in each render.
  useEffect(() => {
    if (!isApplicationWindowOpen) {
      return;
    }

    // Nobody awaits an effect, so a rejection has to be caught here to become visible.
    request(applicationWindowId, runAskAiConversationOfTerminalChannel, { sessionId }).catch(
      (error) => {
        showError(`Could not prepare the conversation: ${formatUnknownError(error)}`);
      },
    );
  }, [isApplicationWindowOpen, request, showError, sessionId]);

  if (!conversation) {
    return null;
  }

  // Gives back a handler and runs nothing yet. The action completes the sentence of the error:
  // "show where the external terminal is chosen" becomes "Could not show where the external
  // terminal is chosen: …".
  const telling = (action: string, work: () => Promise<void>) => () =>
    work().catch((error) => {
      showError(`Could not ${action}: ${formatUnknownError(error)}`);
    });

  // The last pair of parentheses runs the handler at once. The new state isn't kept here: the
  // switch shows `driving.enabled`, so it moves when the application window reports the change.
  const setDriving = (enabled: boolean) =>
    telling("switch letting the AI tool access the UI", () =>
      request(applicationWindowId, setAiToolDrivingOfConversationChannel, { sessionId, enabled }),
    )();

  return (
    <Div $flex={{ verticalAlign: "center", gap: "xs" }} $flexChild="fixed">
      {driving && (
        <Div
          {...forUserAlone}
          $tooltip={getTooltipProps({
            Content: WhatAiToolDrivingDoes,
            contentProps: { toolName: conversation.toolName },
          })}
        >
          <Switch checked={driving.enabled} size="small" onChange={setDriving}>
            Allow AI to access UI
          </Switch>
        </Div>
      )}
      <IconButton
        Icon={TerminalIcon}
        iconSize="m"
        label="Open in an external terminal"
        $onClick={telling("open the conversation in an external terminal", () =>
          request(applicationWindowId, resumeAskAiConversationExternallyChannel, { sessionId }),
        )}
      />
      <IconButton
        Icon={SettingsIcon}
        iconSize="m"
        label="Choose the external terminal"
        $onClick={telling("show where the external terminal is chosen", () =>
          request(applicationWindowId, showWhereExternalTerminalIsChosenChannel),
        )}
      />
    </Div>
  );
});

/**
 * A sub window gets the shared controls without the button for moving out, since the conversation
 * already has a window of its own there.
 */
export const askAiTerminalWindowControlsInjectable = getInjectable({
  id: "ask-ai-terminal-window",
  injectionToken: everyTerminalToolbarItemInjectionToken,
  tags: [subWindowOnly],
  instantiate: () => ({ orderNumber: 7, Component: Controls }),
});

/** Moves the conversation of a tab out of its dock. */
const WindowButton = observer(({ sessionId }: EveryTerminalToolbarItemProps) => {
  // Undefined while the tabs are still loading and for sessions without a tab, such as inline
  // conversations. The button isn't rendered then.
  const tab = useInject(askAiTabsInjectable).reactive.current()?.get(sessionId);
  const openWindow = useInject(askAiWindow.openSubWindow);

  // The session id becomes the id of the window, so the window can find its conversation again.
  // Just the title travels along as a parameter.
  return (
    tab && (
      <IconButton
        Icon={OpenInNewIcon}
        iconSize="m"
        label="Move into a window of its own"
        $onClick={() => openWindow({ id: sessionId, params: { title: tab.title } })}
      />
    )
  );
});

export const askAiTerminalControlsInjectable = getInjectable({
  id: "ask-ai-terminal-controls",
  injectionToken: everyTerminalToolbarItemInjectionToken,
  tags: [applicationWindowOnly],
  // Has the same order number as the item for sub windows, so the controls take the same place
  // among the toolbar items in both.
  instantiate: () => ({
    orderNumber: 7,
    Component: (props: EveryTerminalToolbarItemProps) => (
      <>
        <Controls {...props} />
        <WindowButton {...props} />
      </>
    ),
  }),
});
