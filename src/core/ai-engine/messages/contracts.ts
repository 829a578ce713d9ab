import { getTypedSpecifier, type TypedSpecifier } from "#core/container/injection-token.ts";

/** The kind of a message: who wrote it, or what it tells. */
export type MessageKind = TypedSpecifier<"message", string>;

export const getMessageKind = () => (kind: string) => getTypedSpecifier<"message">()(kind);

export const userMessageKind = getMessageKind()("user-message-kind");
export const assistantMessageKind = getMessageKind()("assistant-message-kind");
export const errorMessageKind = getMessageKind()("error-message-kind");
export const cancellationMessageKind = getMessageKind()("cancellation-message-kind");

/** A kind of thing that the user adds to his message, by what it carries. */
export type ContextMessagePartKind<Payload = unknown> = TypedSpecifier<Payload, string>;

export const getContextMessagePartKind =
  <Payload>() =>
  (kind: string): ContextMessagePartKind<Payload> =>
    getTypedSpecifier<Payload>()(kind);

export type TextPart = {
  readonly id: string;
  readonly kind: "text";
  /** Markdown. */
  readonly text: string;
};

export type SkillInvocationPart = {
  /** The id of the call. */
  readonly id: string;
  readonly kind: "skill-invocation";
  readonly skillName: string;
};

/** An instruction that only the model sees. */
export type HiddenInstructionPart = {
  readonly id: string;
  readonly kind: "hidden-instruction";
  readonly text: string;
};

export type ContextPart<Payload = unknown> = {
  readonly kind: ContextMessagePartKind<Payload>;
  readonly payload: Payload;
};

export type MessagePart = TextPart | SkillInvocationPart | HiddenInstructionPart | ContextPart;

export type ChatMessage = {
  readonly kind: MessageKind;
  readonly id: string;
  readonly messageParts: readonly MessagePart[];
};

export const isTextPart = (part: MessagePart): part is TextPart => part.kind === "text";

export const isSkillInvocationPart = (part: MessagePart): part is SkillInvocationPart =>
  part.kind === "skill-invocation";

export const isContextPart = (part: MessagePart): part is ContextPart => "payload" in part;

/** The answer to a user's message, empty until the model writes. */
export const getAssistantMessage = (userMessageId: string): ChatMessage => ({
  kind: assistantMessageKind,
  id: `assistant-response-for(${userMessageId})`,
  messageParts: [],
});

export const getErrorMessage = (id: string, text: string): ChatMessage => ({
  kind: errorMessageKind,
  id,
  messageParts: [{ id: `part-for(${id})`, kind: "text", text }],
});

/** Says below an answer why it is not complete. */
export const getCutOffMessage = (id: string, reason: string): ChatMessage => ({
  kind: cancellationMessageKind,
  id: `cut-off(${id})`,
  messageParts: [{ id: `part-for-cut-off(${id})`, kind: "text", text: `*${reason}*` }],
});

/** Says below an answer that the user has stopped it. */
export const getCancellationMessage = (id: string): ChatMessage => ({
  kind: cancellationMessageKind,
  id: `cancellation-for(${id})`,
  messageParts: [
    {
      id: `part-for-cancellation(${id})`,
      kind: "text",
      text: "*This response was cancelled and may be incomplete.*",
    },
  ],
});
