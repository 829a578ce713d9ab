/*
 * Draws one chat message by looking up a component for its kind. Each of the four kinds here has
 * its own component, registered under the message-component token for that kind, and `Message`
 * finds it there instead of branching. User messages show text and contexts, while assistant
 * messages also show skill calls and the tokens used, which are read from the shared conversation
 * by message id.
 */
import { observer } from "mobx-react";
import type { ReactNode } from "react";
import {
  aiMessageActionInjectionToken,
  chatMessageComponentInjectionToken,
  visualizationComponentInUserMessageInjectionToken,
} from "#core/ai-chat/contracts.ts";
import {
  assistantMessageKind,
  type ChatMessage,
  cancellationMessageKind,
  errorMessageKind,
  isContextPart,
  isSkillInvocationPart,
  isTextPart,
  type MessagePart,
  userMessageKind,
} from "#core/ai-engine/messages/contracts.ts";
import { useContributions } from "#core/container/components/use-contributions.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { Markdown } from "#ui/components/markdown/markdown.tsx";
import { Div } from "#ui/elements/elements.ts";
import { ExplicitContextVisualization, useAiChatConversationId } from "../contracts.ts";
import { AssistantText } from "./assistant-text.tsx";
import { conversationInjectable } from "./conversation.ts";
import { SkillCallRow } from "./skill-call.tsx";

type MessageProps = { readonly message: ChatMessage };

const UserMessage = observer(({ message: { messageParts } }: MessageProps) => {
  const injectMany = useInject(computedInjectManyInjectionToken);

  // Parts are drawn by filter, all texts first and then the contexts. Hidden instructions pass
  // neither filter, so the implicit contexts and instructions that go to the model stay out of the
  // user's view.
  return (
    <Div
      $flex={{ direction: "vertical", gap: "xs" }}
      $padding={{ vertical: "xs", horizontal: "s" }}
      $border={{ radius: "ml" }}
      $backgroundColor="grey70"
      $color="textHighlight"
      $font={{ forceWrap: true, lineHeight: "normal" }}
      $style={{ alignSelf: "flex-end", maxWidth: "85%", whiteSpace: "pre-wrap" }}
      $textSelectable
    >
      {messageParts.filter(isTextPart).map(({ text }) => text)}
      {messageParts.filter(isContextPart).map((context, index) => {
        // A drawing made for user messages wins over the general one. If neither exists,
        // `ExplicitContextVisualization` falls back to the kind as text.
        const [Own] = injectMany(
          visualizationComponentInUserMessageInjectionToken.for(context.kind),
        ).get();
        // The index keeps keys distinct when a message holds several contexts of one kind: two of
        // kind `a` get `a-0` and `a-1`.
        const key = `${context.kind}-${index}`;

        return Own ? (
          <Own key={key} payload={context.payload as never} />
        ) : (
          <ExplicitContextVisualization key={key} context={context} />
        );
      })}
    </Div>
  );
});

/**
 * The key is set here because the function is passed straight to `map` and is not a component of
 * its own.
 */
const drawPart = (part: MessagePart): ReactNode => {
  if (isSkillInvocationPart(part)) {
    return <SkillCallRow key={part.id} part={part} />;
  }

  // For a part that is neither a skill call nor text this yields `false`, which React renders as
  // nothing.
  return (
    isTextPart(part) && (
      <Div key={part.id} $flex={{ direction: "vertical", gap: "s" }}>
        <AssistantText text={part.text} />
      </Div>
    )
  );
};

const AssistantMessage = observer(({ message }: MessageProps) => {
  // Usage is recorded only when the agent finishes normally. A cancelled or failed answer has
  // none, and its token line is left out.
  const usage = useInject(conversationInjectable, useAiChatConversationId()).getUsage(message.id);

  // Input and output are summed before formatting: 1200 and 34 give 1234, shown with the
  // separators of the user's locale.
  return (
    <Div $flex={{ direction: "vertical", gap: "s" }} $color="textDefault">
      {message.messageParts.map(drawPart)}
      {usage && (
        <Div $font={{ size: "xxs" }} $color="textMuted">
          {(usage.inputTokens + usage.outputTokens).toLocaleString()} tokens
        </Div>
      )}
    </Div>
  );
});

/**
 * The `alert` role makes assistive technology announce the error as it appears. The text is drawn
 * as it is, without Markdown.
 */
const ErrorMessage = ({ message: { messageParts } }: MessageProps) => (
  <Div
    role="alert"
    $padding={{ vertical: "xs", horizontal: "s" }}
    $border={{ radius: "m", color: "critical" }}
    $backgroundColor="criticalTint"
    $color="textHighlight"
    $font={{ forceWrap: true, lineHeight: "normal" }}
    $textSelectable
  >
    {messageParts.filter(isTextPart).map(({ text }) => text)}
  </Div>
);

/**
 * Unlike an error, this text goes through Markdown, so markup in it is rendered.
 */
const CancellationMessage = ({ message: { messageParts } }: MessageProps) => (
  <Div $color="textMuted">
    {messageParts.filter(isTextPart).map(({ id, text }) => (
      <Markdown key={id}>{text}</Markdown>
    ))}
  </Div>
);

/**
 * The kind goes into both the id and the token, so each kind gets its own registration.
 * `instantiate` returns the component itself, not an element. The two types in the union stand for
 * observer components and plain functions; all four components fit because they share
 * `MessageProps`.
 */
const getMessageComponent = (
  kind: string,
  instantiate: () => typeof AssistantMessage | typeof ErrorMessage,
) =>
  getInjectable({
    id: `chat-message-component-for-${kind}`,
    injectionToken: chatMessageComponentInjectionToken.for(kind),
    instantiate,
  });

export const userMessageInjectable = getMessageComponent(userMessageKind, () => UserMessage);
export const assistantMessageInjectable = getMessageComponent(
  assistantMessageKind,
  () => AssistantMessage,
);
export const errorMessageInjectable = getMessageComponent(errorMessageKind, () => ErrorMessage);
export const cancellationMessageInjectable = getMessageComponent(
  cancellationMessageKind,
  () => CancellationMessage,
);

/** A message as its kind looks, with what can be done with it. */
export const Message = observer(
  ({ message, chatKind }: MessageProps & { readonly chatKind: string }) => {
    // A message of a kind without a component draws nothing at all, not even its actions.
    const [Component] = useInject(computedInjectManyInjectionToken)(
      chatMessageComponentInjectionToken.for(message.kind),
    ).get();
    // The actions are fetched for every message, although only assistant messages show them,
    // because a hook must not be called conditionally.
    const actions = useContributions(aiMessageActionInjectionToken.for(chatKind));

    // Actions belong to the kind of chat, not to the kind of message. The length check keeps an
    // empty row from adding space below the answer.
    return (
      Component && (
        <>
          <Component message={message} />
          {message.kind === assistantMessageKind && actions.length > 0 && (
            <Div $flex={{ gap: "xs" }}>
              {actions.map(({ id, Component: Action }) => (
                <Action key={id} message={message} />
              ))}
            </Div>
          )}
        </>
      )
    );
  },
);
