/*
 * Contributes three items to the chat toolbar: a choice of mode, a choice of profile and a button
 * that starts over. Each finds its conversation through the id that the hook returns, so the same
 * components serve different chats. The selects show what the conversation holds and hand a choice
 * back to it, without state of their own. Resetting goes through a confirm dialog first.
 */
import { observer } from "mobx-react";
import type { ComponentType } from "react";
import {
  aiChatModeInjectionToken,
  aiChatToolbarItemInjectionToken,
  aiProfileGroupNameInjectionToken,
  resetConversationInjectionToken,
} from "#core/ai-chat/contracts.ts";
import type { AiProfile } from "#core/ai-engine/contracts.ts";
import { forUserAlone } from "#core/ai-tool-driving/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { orderByOrderNumber } from "#core/utilities/contributions/order.ts";
import { IconButton } from "#ui/components/buttons/icon-button.tsx";
import { AddIcon } from "#ui/components/icons/named-icons.tsx";
import { openConfirmDialogInjectable } from "#ui/components/modals/confirm-dialog-state.ts";
import { ToolbarSelect } from "#ui/components/toolbar/toolbar-selects.tsx";
import { Div } from "#ui/elements/elements.ts";
import { useAiChatConversationId } from "../contracts.ts";
import { conversationInjectable, usableProfilesInjectable } from "./conversation.ts";

const ModeChoice = observer(() => {
  const conversation = useInject(conversationInjectable, useAiChatConversationId());
  const modes = useInject(computedInjectManyInjectionToken)(aiChatModeInjectionToken).get();

  // The guard on the option skips a change that carries no choice. `void` drops what chooseMode
  // returns, so the select doesn't wait for it. While no mode is set, the value is undefined.
  return (
    // It says what the assistant may do.
    <Div {...forUserAlone} $style={{ display: "contents" }}>
      <ToolbarSelect
        id="ai-chat-mode"
        aria-label="Mode"
        menuPlacement="top"
        value={conversation.mode.get()?.id}
        options={orderByOrderNumber(modes).map(({ id, label }) => ({ value: id, label }))}
        onChange={(option) => option && void conversation.chooseMode(option.value)}
      />
    </Div>
  );
});

const ProfileChoice = observer(() => {
  const conversation = useInject(conversationInjectable, useAiChatConversationId());
  const profiles = useInject(usableProfilesInjectable).get();
  const injectMany = useInject(computedInjectManyInjectionToken);

  // Finds the heading under which a profile is listed. The lookup goes by provider kind, and the
  // first contributed function then gets the whole profile, so two profiles of one kind can still
  // land in different groups.
  const getGroupName = (profile: AiProfile) => {
    const [getName] = injectMany(
      aiProfileGroupNameInjectionToken.for(profile.aiProviderKind),
    ).get();

    // The raw provider kind stands in both when nothing is contributed for it and when the
    // function returns null or undefined.
    return getName?.(profile) ?? profile.aiProviderKind;
  };

  // Groups keep the order in which their names first appear, and profiles their order within a
  // group. Profiles named A, B, A give A with two options, then B with one. Two provider kinds
  // with the same group name share one group.
  const groups = Map.groupBy(profiles, getGroupName);

  // With no usable profile the expression is false, which React renders as nothing, so the toolbar
  // shows no empty select.
  return (
    profiles.length > 0 && (
      <ToolbarSelect
        id="ai-chat-profile"
        aria-label="Model"
        menuPlacement="top"
        value={conversation.profile.get()?.id}
        options={Array.from(groups, ([label, ofGroup]) => ({
          label,
          options: ofGroup.map(({ id, name }) => ({ value: id, label: name })),
        }))}
        onChange={(option) => option && void conversation.chooseProfile(option.value)}
      />
    )
  );
});

const NewConversation = observer(() => {
  const conversationId = useAiChatConversationId();
  // Both are observables and are read with get() during rendering, which is what lets the observer
  // enable and disable the button.
  const { messages, isAnswering } = useInject(conversationInjectable, conversationId);
  const reset = useInject(resetConversationInjectionToken, conversationId);
  const openConfirmDialog = useInject(openConfirmDialogInjectable);

  // Either condition enables the button: an answer may be under way while the list of messages is
  // still empty. The reset is handed to the dialog as its `ok` callback, so a click alone deletes
  // nothing.
  return (
    <IconButton
      Icon={AddIcon}
      label="New conversation"
      $enabled={messages.get().length > 0 || isAnswering.get()}
      $onClick={() =>
        openConfirmDialog({
          message: "Start a new conversation? All that was said in this one is deleted.",
          labelOk: "New conversation",
          ok: reset,
        })
      }
    />
  );
});

/**
 * Wraps a component as a toolbar contribution. The order number travels with it in the
 * instantiated object, next to the component.
 */
const getItem = (id: string, orderNumber: number, Component: ComponentType) =>
  getInjectable({
    id,
    injectionToken: aiChatToolbarItemInjectionToken,
    instantiate: () => ({ Component, orderNumber }),
  });

export const modeChoiceInjectable = getItem("mode-choice-of-ai-chats", 10, ModeChoice);
export const profileChoiceInjectable = getItem("profile-choice-of-ai-chats", 20, ProfileChoice);
export const newConversationInjectable = getItem(
  "new-conversation-of-ai-chats",
  30,
  NewConversation,
);
