/*
 * Puts the AI chat of a cluster into its dock as a tab, with a welcome text, a menu item that
 * opens it and a cleanup for when the dock view goes. The cluster's id serves as the tab's host id
 * and as the conversation's id at once. Opening, focusing and resetting rely on that equality, so
 * a change to one of these ids has to reach them all.
 */
import { AiChat } from "#assistant/chat/contracts.ts";
import {
  clusterAiChatKind,
  focusChatInputInjectionToken,
  resetConversationInjectionToken,
  welcomeMessageInjectionToken,
} from "#core/ai-chat/contracts.ts";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject2 } from "#core/container/components/use-inject.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { getDropDownMenuItemInjectableBunch } from "#ui/components/drop-down-menu/contracts.ts";
import { DropDownMenuAction } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import { getMaterialIcon } from "#ui/components/icons/named-icons.tsx";
import { Div, Span } from "#ui/elements/elements.ts";
import {
  dockNewTabMenuKind,
  dockTabHostKind,
  onDockViewDestroyInjectionToken,
} from "#workspace/dock/contracts.ts";
import { getTabKind } from "#workspace/tabs/contracts.ts";
import { getTabKindInjectableBunch } from "#workspace/tabs/declaring/contracts.ts";

const ChatIcon = getMaterialIcon("forum");

/** A cluster has one conversation, and so one tab for it. */
const tabId = "conversation";

export const ClusterChatWelcome = getInjectableComponent({
  id: "cluster-ai-chat-welcome",
  injectionToken: welcomeMessageInjectionToken,
  Component: () => (
    <Div $color="textMuted" $textAlign="center" $font={{ lineHeight: "normal" }}>
      Ask about this cluster: what fails, and why. The assistant looks at pods, events and logs by
      itself, and asks before it does anything else.
    </Div>
  ),
});

export const clusterChatTab = getTabKindInjectableBunch({
  tabHostKind: dockTabHostKind,
  kind: getTabKind()("cluster-ai-chat"),
  // The key makes React mount a new chat when the cluster changes, so local state such as a
  // half-typed message isn't carried over to another cluster.
  Component: ({ tabHostId: clusterId = "" }) => (
    <AiChat key={clusterId} conversationId={clusterId} kind={clusterAiChatKind} />
  ),
  Title: () => (
    <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
      <ChatIcon $size="m" />
      <Span>AI chat</Span>
    </Div>
  ),
});

/**
 * Shows the chat of a cluster, whether or not its tab exists yet. The menu item calls it, and
 * calling it again for the same cluster leads back to the same tab.
 */
export const showClusterChatInjectable = make(
  "show-cluster-ai-chat",
  (di) => async (clusterId: string) => {
    // The fixed tabId together with the cluster's id names the one possible tab, which is how
    // tabIsOpen recognizes it.
    const tab = { tabHostId: clusterId, tabId };

    if (await di.inject(clusterChatTab.tabIsOpen)(tab)) {
      // The tab is brought to the front first, and awaited, before its input is asked to take the
      // focus. A newly opened tab gets no such request from here.
      await di.inject(clusterChatTab.focusTab)(tab);
      di.inject(focusChatInputInjectionToken, clusterId)();
    } else {
      await di.inject(clusterChatTab.openTab)(tab);
    }
  },
);

export const clusterChatMenuItem = getDropDownMenuItemInjectableBunch({
  id: "cluster-ai-chat-dock-menu-item",
  kind: dockNewTabMenuKind,
  orderNumber: 30,
  Component: ({ data: { clusterId } }) => {
    const getShowChat = useInject2(showClusterChatInjectable);

    // The getter is called within the click handler, so the function is fetched when the user
    // clicks and not while the menu renders.
    return (
      <DropDownMenuAction Icon={ChatIcon} $onClick={() => getShowChat()(clusterId)}>
        AI chat
      </DropDownMenuAction>
    );
  },
});

/**
 * Runs with the id of the cluster whose dock view is destroyed, and resets the conversation kept
 * under that same id. What the reset returns is passed on to the caller.
 */
export const forgetConversationOfGoneClusterInjectable = getInjectable({
  id: "forget-ai-conversation-of-gone-cluster",
  injectionToken: onDockViewDestroyInjectionToken,
  instantiate: (di) => (clusterId: string) =>
    di.inject(resetConversationInjectionToken, clusterId)(),
});
