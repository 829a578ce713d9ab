/*
 * Takes what the user writes and sends it to the assistant. The draft and the added contexts live
 * in the conversation's state and not in the component, so they outlast it; the form only shows
 * and changes them. Enter and the send button both end in the same submit function, which empties
 * the input and passes on what stood there. While an answer is being written, a button to stop it
 * takes the place of the one to send.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react";
import { type FormEvent, type KeyboardEvent, use, useEffect, useRef } from "react";
import {
  aiChatToolbarItemInjectionToken,
  cancelConversationInjectionToken,
  focusChatInputInjectionToken,
  hasValidConfiguredProfileInjectionToken,
  sendMessageToAssistantInjectionToken,
} from "#core/ai-chat/contracts.ts";
import {
  getRandomIdInjectionToken,
  withOrphanPromiseForInjectionToken,
} from "#core/basics/contracts.ts";
import { useContributions } from "#core/container/components/use-contributions.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import {
  getInjectable,
  getKeyedSingletonLifecycle,
  getKeyedSingletonLifecycleForObject,
} from "#core/container/injectable.ts";
import { IconButton } from "#ui/components/buttons/icon-button.tsx";
import { ArrowUpwardIcon, StopIcon } from "#ui/components/icons/named-icons.tsx";
import { Div, Form, TextArea } from "#ui/elements/elements.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import { dockTabTakesFocusContext } from "#workspace/dock/contracts.ts";
import { conversationInjectable } from "./conversation.ts";
import { ExplicitContexts } from "./explicit-contexts.tsx";

type Chat = { readonly conversationId: string; readonly kind: string };

/** The input of a conversation while it is shown. */
export const chatInputInjectable = getInjectable({
  id: "ai-chat-input",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // Composer hands this object to React as the ref of its text area, and React sets it back to
  // null once that is gone.
  instantiate: (): { current: HTMLTextAreaElement | null } => ({ current: null }),
});

export const focusChatInputInjectable = getInjectable({
  id: "focus-chat-input",
  injectionToken: focusChatInputInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, conversationId) => {
    const input = di.inject(chatInputInjectable, conversationId);

    // The element is looked up at the time of the call, so the function outlives the text area and
    // does nothing while none is shown.
    return () => input.current?.focus();
  },
});

/** Sends what stands in the input, with what the user has added to it. */
export const submitChatInputInjectable = getInjectable({
  id: "submit-ai-chat-input",
  lifecycle: getKeyedSingletonLifecycleForObject<Chat>()("conversationId", "kind")(),
  instantiate: (di, chat: Chat) => {
    const conversation = di.inject(conversationInjectable, chat.conversationId);
    const getRandomId = di.inject(getRandomIdInjectionToken);
    const withOrphanPromise = di.inject(withOrphanPromiseForInjectionToken);
    const send = withOrphanPromise("send-ai-chat-message")(
      di.inject(sendMessageToAssistantInjectionToken, chat),
    );

    return ({ isValid }: { readonly isValid: boolean }) => {
      // The draft and the contexts stay as they are when nothing can be sent.
      if (!isValid) {
        return;
      }

      const text = conversation.draft.get().trim();
      // A copy is needed, as clearing the list below would otherwise empty what is sent.
      const contexts = conversation.attached.slice();

      runInAction(() => {
        conversation.draft.set("");
        conversation.attached.clear();
      });
      // Nothing here waits for the sending, so the input is already empty and can be typed in.
      send(getRandomId(), text, { contexts });
    };
  },
});

export const Composer = observer((chat: Chat) => {
  const { conversationId } = chat;
  const { draft, isAnswering } = useInject(conversationInjectable, conversationId);
  const hasProfile = useInject(hasValidConfiguredProfileInjectionToken).get();
  const submit = useInject(submitChatInputInjectable, chat);
  const cancel = useInject(cancelConversationInjectionToken, conversationId);
  const input = useInject(chatInputInjectable, conversationId);
  const toolbarItems = useContributions(aiChatToolbarItemInjectionToken);
  // Keeps the value of the first drawing; a later change of the context does not move the focus.
  const takesFocus = useRef(use(dockTabTakesFocusContext));
  const isWriting = isAnswering.get();
  // Typing goes on during an answer, but neither Enter nor the button sends then. A draft of
  // spaces and line breaks alone counts as empty.
  const isValid = !isWriting && draft.get().trim() !== "" && hasProfile;

  // Each conversation has its own input object, so this runs on mounting and again when the same
  // component is given another conversation.
  useEffect(() => {
    if (takesFocus.current) {
      input.current?.focus();
    }
  }, [input]);

  return (
    <Form
      $flex={{ direction: "vertical", gap: "xs" }}
      $padding="xs"
      $border={{ radius: "ml", color: "grey30" }}
      $backgroundColor="backgroundPrimary"
      onSubmit={(event: FormEvent) => {
        // Otherwise the browser would submit the form itself and load a page.
        event.preventDefault();
        submit({ isValid });
      }}
    >
      <ExplicitContexts conversationId={conversationId} />
      <Div $flex={{ verticalAlign: "bottom", gap: "xs" }}>
        <TextArea
          ref={input}
          className="AiChatInput"
          rows={1}
          placeholder="Ask anything"
          aria-label="Ask anything"
          value={draft.get()}
          onChange={({ currentTarget }) => runInAction(() => draft.set(currentTarget.value))}
          onKeyDown={(event: KeyboardEvent<HTMLTextAreaElement>) => {
            // While letters are put together, Enter only chooses among them.
            if (event.key === "Enter" && !event.shiftKey && !event.nativeEvent.isComposing) {
              // Keeps the line break out of the draft, also when nothing can be sent. With Shift,
              // the browser puts one in.
              event.preventDefault();
              submit({ isValid });
            }
          }}
          $flexChild
          $padding="xxs"
        />
        {isWriting ? (
          // Without keys it would be the same button, which then sends what stands in the input.
          <IconButton key="stop" Icon={StopIcon} label="Stop" $onClick={() => void cancel()} />
        ) : (
          <IconButton
            key="send"
            type="submit"
            Icon={ArrowUpwardIcon}
            label="Send"
            $enabled={isValid}
          />
        )}
      </Div>
      {toolbarItems.length > 0 && (
        <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
          {toolbarItems.map(({ id, Component }) => (
            <ContributionErrorBoundary
              key={id}
              surface="ai-chat-toolbar-item"
              id={id}
              Contribution={Component}
            />
          ))}
        </Div>
      )}
    </Form>
  );
});
