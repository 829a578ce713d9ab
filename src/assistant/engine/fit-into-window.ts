import type { ModelMessage, ToolModelMessage } from "ai";

const leftOut = {
  type: "text",
  value: "This result is left out, since the conversation has become too long. Ask for it again.",
} as const;

const withoutResults = (message: ToolModelMessage): ToolModelMessage => ({
  ...message,
  content: message.content.map((part) =>
    part.type === "tool-result" ? { ...part, output: leftOut } : part,
  ),
});

/**
 * The part of a conversation that a model can still read: the question with what was found out last. First the oldest
 * turns go, and then what skills gave for this answer at its beginning.
 */
export const fitIntoWindow = async (
  messages: readonly ModelMessage[],
  {
    limit,
    count,
  }: { readonly limit: number; readonly count: (message: ModelMessage) => Promise<number> },
): Promise<{ readonly firstIndex: number; readonly messages: readonly ModelMessage[] }> => {
  const counts = await Promise.all(messages.map(count));
  let total = counts.reduce((sum, each) => sum + each, 0);
  let firstIndex = 0;

  const question = messages.findLastIndex(({ role }) => role === "user");

  while (total > limit && firstIndex < question) {
    do {
      total -= counts[firstIndex] ?? 0;
      firstIndex += 1;
    } while (firstIndex < question && messages[firstIndex]?.role !== "user");
  }

  const fitting = messages.slice(firstIndex).map((message, index, { length }) => {
    // The model has not read the last ones yet.
    if (total <= limit || message.role !== "tool" || index === length - 1) {
      return message;
    }

    total -= counts[firstIndex + index] ?? 0;

    return withoutResults(message);
  });

  return { firstIndex, messages: fitting };
};
