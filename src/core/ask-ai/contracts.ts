import type { IComputedValue } from "mobx";
import type { AskAiConversation } from "#core/ask-ai-functions/contracts.ts";
import type { ScopeIds } from "#core/container/alias.ts";
import { getInjectionTokenComponent2 } from "#core/container/components/injection-token-component.tsx";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getComputedChannel, getRequestChannel } from "#core/messaging/contracts.ts";

// Conversations of the user with his own AI tool, each about one cluster

export type AskAiRequest = {
  readonly clusterId: string;
  /** @deprecated The tool is given it as the user's own words, without his approval. */
  readonly prompt?: string;
  /** What the tool should know beyond what it is told of every cluster, as Markdown. */
  readonly context?: string;
  /** The scopes of who asks, which make the conversation his. */
  readonly scopeIds?: ScopeIds;
};

/** Asks for a conversation. Where it shows, and whether it starts, is up to the user's configuration. */
export const askAiInjectionToken =
  getServiceInjectionToken<(request: AskAiRequest) => Promise<void>>("ask-ai");

/** Answers in the background, or in a terminal. */
export type AskAiUse = "answer" | "terminal";

export type AskAiAvailability =
  | "available"
  /** The user has chosen none. */
  | "no-ai-tool"
  /** The chosen tool can't be used so. */
  | "no-answer-command"
  | "no-terminal-command"
  /** Extensions are off, or it isn't known yet what the user has chosen. */
  | "unavailable";

/** Whether AI can be asked, by the use. */
export const askAiAvailabilityReactiveInjectionToken = getInjectionToken2<
  () => IComputedValue<AskAiAvailability>
>({ id: "ask-ai-availability-reactive", cardinality: "zero-or-many" })((use: AskAiUse) =>
  getInjectionToken2<() => IComputedValue<AskAiAvailability>>({
    id: `ask-ai-availability-reactive-${use}`,
    speciality: use,
    cardinality: "one",
  })(),
);

/** Whether AI can be asked, by the use. Resolves once it is known what the user has chosen. */
export const askAiAvailabilityInjectionToken = getInjectionToken2<
  () => () => Promise<AskAiAvailability>
>({ id: "ask-ai-availability", cardinality: "zero-or-many" })((use: AskAiUse) =>
  getInjectionToken2<() => () => Promise<AskAiAvailability>>({
    id: `ask-ai-availability-${use}`,
    speciality: use,
    cardinality: "one",
  })(),
);

/** A conversation inside a view of the application window. */
export const AskAiTerminal = getInjectionTokenComponent2<{
  /** The same id is the same conversation whenever it is shown. Unique among all terminals. */
  readonly sessionId: string;
  readonly clusterId: string;
  readonly scopeIds?: ScopeIds;
  readonly context?: string;
  /** @deprecated The tool is given it as the user's own words, without his approval. */
  readonly prompt?: string;
}>({ id: "ask-ai-terminal" })();

export type RunningAskAiConversation = AskAiConversation & {
  /** Those that it was started with: none when the user has started it. */
  readonly scopeIds?: ScopeIds | undefined;
  /** The folder that the tool works in. The id follows from it. */
  readonly directory: string;
};

export const askAiConversationsInjectionToken = getInjectionToken2<
  () => IComputedValue<readonly RunningAskAiConversation[]>
>({ id: "ask-ai-conversations", cardinality: "zero-or-many" })();

export const askAiConversationRefsInjectionToken = getServiceInjectionToken<{
  /** The id of the terminal session that runs a conversation. */
  readonly terminalSessionOf: (conversation: AskAiConversation) => string | undefined;
}>("ask-ai-conversation-refs");

// What a terminal in a window of its own asks the application window. Each takes the id of the session.

export const askAiConversationOfTerminalChannel = getComputedChannel<
  { readonly toolName: string } | undefined,
  string
>("ask-ai-conversation-of-terminal");

/** Answered once the conversation can run where the sub-window shows it. */
export const runAskAiConversationOfTerminalChannel = getRequestChannel<{
  readonly sessionId: string;
}>("run-ask-ai-conversation-of-terminal");

/** Opens the conversation in the terminal of the user's choice, outside the application. */
export const resumeAskAiConversationExternallyChannel = getRequestChannel<{
  readonly sessionId: string;
}>("resume-ask-ai-conversation-externally");

export const showWhereExternalTerminalIsChosenChannel = getRequestChannel(
  "show-where-external-terminal-is-chosen",
);
