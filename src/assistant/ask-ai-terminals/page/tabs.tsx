/*
 * Shows conversations as tabs of a cluster's dock, where the id of a tab is the id of its session.
 * Title and content read the stored tabs reactively and manage while these are not there yet.
 * Closing a tab also ends what belongs to its session elsewhere, and revealing one finds the dock
 * through the cluster that the tab names.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import {
  getRevealTerminalInjectable,
  getSessionTabInjectableBunch,
} from "#terminal/general-terminals/declaring/contracts.ts";
import { InfoPanel } from "#ui/components/indicators/notice.tsx";
import { Div, Span } from "#ui/elements/elements.ts";
import { aiToolIconForKindInjectionToken } from "#workspace/ai-tools/contracts.ts";
import { dockTabHostKind } from "#workspace/dock/contracts.ts";
import { getTabKind, type TabProps, useTabIconSize } from "#workspace/tabs/contracts.ts";
import { type AskAiTab, askAiTabsInjectable, ConversationOfTab } from "./conversation.tsx";
import { runningAskAiConversationsInjectable } from "./conversations.ts";
import { askAiWindow } from "./window.tsx";

const Title = observer(({ tabId }: TabProps) => {
  const tab = useInject(askAiTabsInjectable).reactive.current()?.get(tabId);
  // Hooks have to run in the same order at each render, so an icon is asked for even while the tab
  // is unknown.
  const Icon = useInject(aiToolIconForKindInjectionToken)(tab?.aiToolKind ?? "");
  const $size = useTabIconSize();

  return (
    <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
      <Icon $size={$size} />
      <Span $font={{ textOverflow: "ellipsis" }}>{tab?.title}</Span>
    </Div>
  );
});

const Content = observer(({ tabId }: TabProps) => {
  const tabs = useInject(askAiTabsInjectable).reactive.current();

  // Tabs that are not there yet differ from a tab that is missing among them. Without this case,
  // the message below would show up briefly before the tabs have arrived.
  if (!tabs) {
    return null;
  }

  return tabs.has(tabId) ? (
    <ConversationOfTab sessionId={tabId} />
  ) : (
    <InfoPanel>It is not known any more what this conversation was about.</InfoPanel>
  );
});

/** A conversation with the user's AI tool, in the dock of the cluster that it is about. */
export const askAiTab = getSessionTabInjectableBunch({
  tabHostKind: dockTabHostKind,
  kind: getTabKind<AskAiTab>()("ask-ai"),
  Title,
  Component: Content,
  tabs: askAiTabsInjectable,
  // The window that shows the same conversation is closed before the session is forgotten.
  // Forgetting also drops the cluster, so the session no longer counts as started.
  close: async (di, sessionId) => {
    await di.inject(askAiWindow.closeSubWindow)()(sessionId);
    di.inject(runningAskAiConversationsInjectable)().forget(sessionId);
  },
  // What was asked there has been answered.
  toReopened: (tab) => ({ ...tab, prompt: undefined }),
});

export const revealAskAiTabInjectable = getRevealTerminalInjectable({
  id: "ask-ai-conversation-in-dock",
  // Gives false for a session that has no tab here, and true only after its tab was focused.
  instantiate: (di) => async (sessionId) => {
    const tab = (await di.inject(askAiTabsInjectable)().promise()).get(sessionId);

    if (tab) {
      await di.inject(askAiTab.focusTab)()({ tabHostId: tab.clusterId, tabId: sessionId });
    }

    return tab !== undefined;
  },
});
