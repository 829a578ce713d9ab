import type { IComputedValue } from "mobx";
import type { ComponentType } from "react";
import {
  type AiProfile,
  aiDirectiveInjectionToken,
  aiSkillInjectionToken,
  getAiProviderKind,
  type SkillFailureEvent,
  type SkillSuccessEvent,
  type TokenUsage,
} from "#core/ai-engine/contracts.ts";
import type { ChatMessage, ContextPart } from "#core/ai-engine/messages/contracts.ts";
import type { Runnable } from "#core/application/contracts.ts";
import { getKeyedSingletonLifecycleForObject } from "#core/container/injectable.ts";
import {
  getInjectionToken,
  getServiceInjectionToken,
  type InjectionToken,
} from "#core/container/injection-token.ts";

// The chats with the assistant, and what features add to them

/** The kind under which things are registered that belong to every chat. */
export const universalAiChatKind = "universal-ai-chat-kind";

/** The chat about one cluster. Its conversations have the cluster's id. */
export const clusterAiChatKind = "cluster-ai-chat";

/** Directives under it are read whatever provider answers. */
export const universalAiProviderKind = getAiProviderKind()("universal");

/** The assistant only looks. */
export const aiChatModeIdForAskMode = "ask-mode";
/** The assistant also acts, as far as the user approves. */
export const aiChatModeIdForAgentMode = "agent-mode";

export type AiChatMode = {
  readonly id: string;
  readonly label: string;
  readonly description: string;
  readonly orderNumber: number;
};

export const aiChatModeInjectionToken = getInjectionToken<AiChatMode>({ id: "ai-chat-mode" });

/** Names a conversation of a kind of chat. */
export type AiConversationKey = { readonly conversationId: string; readonly kind: string };

export type SendMessageToAssistant = (
  userMessageId: string,
  text: string,
  options?: {
    readonly contexts?: readonly ContextPart[];
    /** Told to the model, and not shown. */
    readonly hiddenInstructions?: readonly string[];
  },
) => Promise<void>;

export const sendMessageToAssistantLifecycle =
  getKeyedSingletonLifecycleForObject<AiConversationKey>()("conversationId", "kind")();

/** Settles once the answer is complete, or has ended in another way. */
export const sendMessageToAssistantInjectionToken = getInjectionToken<
  SendMessageToAssistant,
  AiConversationKey
>({ id: "send-message-to-assistant" });

export const conversationMessagesInjectionToken = getInjectionToken<
  IComputedValue<readonly ChatMessage[]>,
  string
>({ id: "conversation-messages" });

/** Cancels what still runs, and starts the conversation afresh. */
export const resetConversationInjectionToken = getInjectionToken<() => Promise<void>, string>({
  id: "reset-conversation-injection-token",
});

/** Resolves once nothing of the conversation runs any more. */
export const cancelConversationInjectionToken = getInjectionToken<() => Promise<void>, string>({
  id: "cancel-conversation",
});

export const focusChatInputInjectionToken = getInjectionToken<() => void, string>({
  id: "focus-chat-input",
});

export const hasValidConfiguredProfileInjectionToken = getServiceInjectionToken<
  IComputedValue<boolean>
>("has-valid-configured-profile");

/** Changes the mode of one conversation, and not that of those to come. */
export const setIsolatedAiChatModeInjectionToken = getInjectionToken<
  (aiChatModeId: string) => void,
  string
>({ id: "set-isolated-ai-chat-mode" });

export const welcomeMessageInjectionToken = getInjectionToken<
  ComponentType<{ readonly conversationId: string }>
>({ id: "welcome-message" });

/** The component that draws a message in the place of the usual one, by the kind of message. */
export const chatMessageComponentInjectionToken = getInjectionToken<
  ComponentType<{ readonly message: ChatMessage }>
>({ id: "chat-message-component" });

export const aiChatToolbarItemInjectionToken = getInjectionToken<{
  readonly Component: ComponentType;
  readonly orderNumber?: number;
}>({ id: "ai-chat-toolbar-item" });

/** An action beside each answer, by the kind of chat. */
export const aiMessageActionInjectionToken = getInjectionToken<{
  readonly Component: ComponentType<{ readonly message: ChatMessage }>;
  readonly orderNumber?: number;
}>({ id: "ai-message-action" });

/** The context that each message in a conversation gives the model by itself, by the kind of chat. */
export const implicitMessageContextInjectionToken = getInjectionToken<
  () => Promise<string | undefined>,
  string
>({ id: "implicit-message-context" });

/** Facts that features know of the cluster whose tab is selected. Each message tells it to the model. */
export const aiContextInjectionToken = getInjectionToken<{
  readonly getContextText: () => Promise<string | undefined>;
}>({ id: "ai-context" });

/** Gives variables for the commands that the assistant runs for a cluster, as of the cloud that it is in. */
export const getTerminalSkillEnvInjectionToken = getInjectionToken<
  (options: { readonly clusterId: string }) => Promise<Readonly<Record<string, string>>>
>({ id: "get-terminal-skill-env" });

export const addExplicitContextInjectionToken = getInjectionToken<
  (context: ContextPart) => void,
  string
>({ id: "add-explicit-context" });

/** The contexts that the user has added to a conversation's next message, by the kind of context. */
export const explicitContextsInjectionToken = getInjectionToken<
  IComputedValue<readonly unknown[]>,
  string
>({ id: "explicit-contexts" });

/** The way to choose a context, by its kind. */
export const addExplicitContextComponentInjectionToken = getInjectionToken<{
  readonly name: string;
  readonly orderNumber: number;
  readonly Component: ComponentType<{ readonly conversationId: string }>;
}>({ id: "add-explicit-context-component" });

export type ContextVisualization = ComponentType<{ readonly payload: never }>;

export const visualizationComponentInAddExplicitContextInjectionToken =
  getInjectionToken<ContextVisualization>({
    id: "visualization-component-in-add-explicit-context",
  });

export const visualizationComponentInUserMessageInjectionToken =
  getInjectionToken<ContextVisualization>({ id: "visualization-component-in-user-message" });

/** The warning of what the user approves, by the kind of skill. */
export const aiSkillDisclaimerInjectionToken = getInjectionToken<ComponentType>({
  id: "ai-skill-disclaimer",
});

/** Gives a rule for how answers are written, or nothing. */
export const outputFormattingDirectiveInjectionToken = getInjectionToken<() => string | undefined>({
  id: "output-formatting-directive",
});

/** A provider's name, by its kind. */
export const aiProviderNameInjectionToken = getInjectionToken<string>({ id: "ai-provider-name" });

/** The heading that a profile stands under, by the kind of provider. */
export const aiProfileGroupNameInjectionToken = getInjectionToken<(profile: AiProfile) => string>({
  id: "ai-profile-group-name",
});

export type AiChatEvent = {
  readonly conversationId: string;
  readonly aiProfile: AiProfile;
  readonly aiChatModeId: string;
  readonly userMessage: ChatMessage;
};

type EventToken<Added = unknown> = InjectionToken<Runnable<AiChatEvent & Added>>;

// Each by a kind of chat. The answer goes on when they have run.

export const onAiChatSendMessageInjectionToken: EventToken = getInjectionToken({
  id: "on-ai-chat-send-message",
});

export const onAiChatSkillSuccessInjectionToken: EventToken<SkillSuccessEvent> = getInjectionToken({
  id: "on-ai-chat-skill-success",
});

/** Runs when a skill has failed, or the user has denied it. */
export const onAiChatSkillFailureInjectionToken: EventToken<SkillFailureEvent> = getInjectionToken({
  id: "on-ai-chat-skill-failure",
});

export const onAiChatReceiveMessageInjectionToken: EventToken<{
  readonly assistantMessage: ChatMessage;
  readonly usage: TokenUsage;
}> = getInjectionToken({ id: "on-ai-chat-receive-message" });

export const onAiChatAbortMessageInjectionToken: EventToken = getInjectionToken({
  id: "on-ai-chat-abort-message",
});

export const onAiChatErrorInjectionToken: EventToken<{ readonly error: unknown }> =
  getInjectionToken({ id: "on-ai-chat-error" });

// The same for the chat about a cluster

export const clusterAiSkillInjectionTokenForAskMode = aiSkillInjectionToken
  .for(clusterAiChatKind)
  .for(aiChatModeIdForAskMode);

export const clusterAiSkillInjectionTokenForAgentMode = aiSkillInjectionToken
  .for(clusterAiChatKind)
  .for(aiChatModeIdForAgentMode);

export const clusterAiChatDirectiveInjectionToken =
  aiDirectiveInjectionToken.for(clusterAiChatKind);

export const clusterAiChatImplicitMessageContextInjectionToken =
  implicitMessageContextInjectionToken.for(clusterAiChatKind);

export const clusterAiChatMessageActionInjectionToken =
  aiMessageActionInjectionToken.for(clusterAiChatKind);

export const clusterAiChatOnSendMessageInjectionToken =
  onAiChatSendMessageInjectionToken.for(clusterAiChatKind);

export const clusterAiChatOnReceiveMessageInjectionToken =
  onAiChatReceiveMessageInjectionToken.for(clusterAiChatKind);

export const clusterAiChatOnAbortMessageInjectionToken =
  onAiChatAbortMessageInjectionToken.for(clusterAiChatKind);

export const clusterAiChatOnErrorInjectionToken =
  onAiChatErrorInjectionToken.for(clusterAiChatKind);

export const clusterAiChatOnSkillSuccessInjectionToken =
  onAiChatSkillSuccessInjectionToken.for(clusterAiChatKind);

export const clusterAiChatOnSkillFailureInjectionToken =
  onAiChatSkillFailureInjectionToken.for(clusterAiChatKind);

/** A function that opens a conversation with the user's own AI tool, for the id of a cluster. */
export const openOrvexLlmTerminalInjectionToken = getInjectionToken<
  (request: {
    /** Where the user has started it, such as "toolbar". */
    readonly source: string;
    readonly prompt?: string | undefined;
    readonly extraSystemPrompt?: string | undefined;
    /** The scopes of who asks for it, which make the conversation his. */
    readonly startedBy?: readonly string[] | undefined;
  }) => Promise<void>,
  string
>({ id: "open-orvex-llm-terminal" });

/** The command that the user has written for a tool of his own. */
export const orvexLlmCommandTemplateInjectionToken = getServiceInjectionToken<
  IComputedValue<string>
>("orvex-llm-command-template");
