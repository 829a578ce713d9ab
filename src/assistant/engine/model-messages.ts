import type { ModelMessage } from "ai";
import {
  assistantMessageKind,
  type ChatMessage,
  isContextPart,
  type MessagePart,
  userMessageKind,
} from "#core/ai-engine/messages/contracts.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";

type DescribeContext = (kind: string, payload: unknown) => MaybePromise<string>;

const getTextOf = (part: MessagePart, describeContext: DescribeContext) => {
  if (isContextPart(part)) {
    return describeContext(part.kind, part.payload);
  }

  return "text" in part ? part.text : "";
};

/**
 * The messages of a conversation as a model reads them, each with the one that it comes from. Errors, and what was said
 * of answers that were stopped, are for the user alone.
 */
export const toModelMessages = async (
  messages: readonly ChatMessage[],
  describeContext: DescribeContext,
) => {
  const told = await Promise.all(
    messages.map(async ({ kind, id, messageParts }) => {
      const texts = await Promise.all(messageParts.map((part) => getTextOf(part, describeContext)));
      const content = texts.filter((text) => text.trim()).join("\n\n");

      return content && (kind === userMessageKind || kind === assistantMessageKind)
        ? [{ id, message: { role: kind === userMessageKind ? "user" : "assistant", content } }]
        : [];
    }),
  );

  return told.flat() as readonly { readonly id: string; readonly message: ModelMessage }[];
};
