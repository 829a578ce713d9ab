/*
 * Draws a chat as a scrolling list of messages above the input. What has been said and the answers
 * still being written come from the conversation's shared state, so the list is drawn again as
 * either changes. When its content or its own size changes, it scrolls to its end, but only while
 * a flag says that the user is there; scroll events and the start of an answer update that flag.
 * An empty conversation shows a greeting, and the lack of a usable profile a way to the settings.
 */
import { observer } from "mobx-react";
import { Fragment, useLayoutEffect, useRef } from "react";
import {
  hasValidConfiguredProfileInjectionToken,
  welcomeMessageInjectionToken,
} from "#core/ai-chat/contracts.ts";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { Div } from "#ui/elements/elements.ts";
import { showPreferencesInjectionToken } from "#workspace/preferences/contracts.ts";
import {
  AiChat,
  aiChatContext,
  providerSpecificWelcomeMessageInjectionToken,
} from "../contracts.ts";
import { Composer } from "./composer.tsx";
import { conversationInjectable } from "./conversation.ts";
import { Message } from "./message.tsx";
import { callToApproveClass } from "./skill-call.tsx";

const NotConfigured = () => {
  const showPreferences = useInject(showPreferencesInjectionToken);

  return (
    <Div $flex={{ direction: "vertical", horizontalAlign: "center", gap: "s" }} $textAlign="center">
      It looks like Ostrel AI hasn't been configured yet. Choose who answers, and your questions can
      be sent.
      <PrimaryButton $onClick={() => showPreferences("integrations", "ai-integrations")}>
        Open AI settings
      </PrimaryButton>
    </Div>
  );
};

const Welcome = observer(({ conversationId }: { readonly conversationId: string }) => {
  const injectMany = useInject(computedInjectManyInjectionToken);
  const profile = useInject(conversationInjectable, conversationId).profile.get();
  // The first greeting registered for the kind of provider wins. Without one the first general
  // greeting is shown, or nothing if there is none either.
  const [OfProvider] = injectMany(
    providerSpecificWelcomeMessageInjectionToken.for(profile?.aiProviderKind),
  ).get();
  const [OfEveryProvider] = injectMany(welcomeMessageInjectionToken).get();

  return OfProvider ? (
    <OfProvider />
  ) : (
    OfEveryProvider && <OfEveryProvider conversationId={conversationId} />
  );
});

const LeftOut = () => (
  <Div $font={{ size: "xs" }} $color="textMuted" $textAlign="center">
    The conversation has become too long for the model. It no longer reads what stands above.
  </Div>
);

/** Lets the end stay in view while it grows, unless the user has scrolled up from it. */
const useStickToEnd = (isAnswering: boolean) => {
  const list = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  // Starts as true, so that a conversation opens at its end. It is a ref, since changing it needs
  // no new drawing.
  const isAtEnd = useRef(true);

  // The flag is only ever raised here. When an answer ends, a user who has scrolled up meanwhile
  // is left where they are.
  useLayoutEffect(() => {
    // Who asks wants to see the answer.
    isAtEnd.current ||= isAnswering;
  }, [isAnswering]);

  useLayoutEffect(() => {
    const { current: element } = list;
    let lastTop = 0;

    const scrollToEnd = () => {
      if (element && isAtEnd.current) {
        element.scrollTop = element.scrollHeight;

        // Who approves a long command has seen how it begins.
        const toApprove = element.getElementsByClassName(callToApproveClass)[0];
        const { top } = element.getBoundingClientRect();
        // If the call begins 60 pixels above the top edge of the list, this scrolls back by 60, to
        // where it begins. A call that begins lower, or no call at all, adds 0.
        element.scrollTop += Math.min(0, (toApprove?.getBoundingClientRect().top ?? top) - top);
      }
    };

    // It has often grown again when the scrolling to its end is told.
    const notice = () => {
      if (element) {
        const { scrollTop, scrollHeight, clientHeight } = element;
        const isNearEnd = scrollHeight - scrollTop - clientHeight < 40;
        // With a height of 1000, of which 400 are visible, an offset of 570 leaves 30 and counts
        // as the end. At 500 the 100 left are too many, but a raised flag stays up if the offset
        // has not gone down since the last event, as then the content has grown and the user has
        // not scrolled up.
        isAtEnd.current = isNearEnd || (isAtEnd.current && scrollTop >= lastTop);
        lastTop = scrollTop;
      }
    };

    // The content grows with an answer, and the list shrinks as the input grows, so both are
    // observed. The observer also reports once when it starts, which does the first scrolling.
    const observer = new ResizeObserver(scrollToEnd);

    for (const observed of [element, content.current]) {
      if (observed) {
        observer.observe(observed);
      }
    }

    element?.addEventListener("scroll", notice, { passive: true });

    return () => {
      observer.disconnect();
      element?.removeEventListener("scroll", notice);
    };
  }, []);

  return { list, content };
};

const Messages = observer(
  ({ conversationId, kind }: { readonly conversationId: string; readonly kind: string }) => {
    const conversation = useInject(conversationInjectable, conversationId);
    const hasProfile = useInject(hasValidConfiguredProfileInjectionToken).get();
    const { list, content } = useStickToEnd(conversation.isAnswering.get());
    const messages = [...conversation.messages.get(), ...conversation.answers];
    const firstReadId = conversation.firstReadMessageId.get();
    // An answer can be in the list before its first part is, and until then the spinner stands for
    // it.
    const isWaiting = conversation.answers.some(({ messageParts }) => messageParts.length === 0);

    return (
      <Div ref={list} $flexChild="shrinkable" $overflow={{ y: "auto" }} $textSelectable>
        <Div
          ref={content}
          className="AiChatMessages"
          $flex={{ direction: "vertical", gap: "m" }}
          $padding="m"
        >
          {messages.length === 0 && hasProfile && <Welcome conversationId={conversationId} />}
          {messages.map((message) => (
            <Fragment key={message.id}>
              {message.id === firstReadId && <LeftOut />}
              <Message message={message} chatKind={kind} />
            </Fragment>
          ))}
          {isWaiting && <Spinner $size="m" aria-label="Waiting for the answer" />}
          {!hasProfile && <NotConfigured />}
        </Div>
      </Div>
    );
  },
);

export const AiChatComponent = getInjectableComponent({
  id: "ai-chat",
  injectionToken: AiChat,
  // Any component below can ask useAiChatConversationId for the conversation, instead of having it
  // passed down.
  Component: ({ conversationId, kind }) => (
    <aiChatContext.Provider value={{ conversationId }}>
      <Div $flex={{ direction: "vertical" }} $height="full" $font={{ size: "s" }}>
        <Messages conversationId={conversationId} kind={kind} />
        <Div
          className="AiChatComposer"
          $flexChild="fixed"
          $padding={{ horizontal: "m", bottom: "xs" }}
        >
          <Composer conversationId={conversationId} kind={kind} />
        </Div>
      </Div>
    </aiChatContext.Provider>
  ),
});

/**
 * The input is as high as its text up to 240 pixels, and scrolls inside from there.
 */
export const aiChatStylesheet = asStylesheet({
  id: "assistant/chat",
  css: `
:is(.AiChatMessages, .AiChatComposer) {
  width: 100%;
  max-width: 900px;
  margin: 0 auto;
}

.AiChatInput {
  field-sizing: content;
  min-height: 1em;
  max-height: 240px;
  border: 0;
  outline: 0;
  background: none;
  color: var(--textColorAccent);
  font: inherit;
  line-height: 1.5;
  resize: none;
}
`,
});
