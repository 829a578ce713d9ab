/*
 * Declares the two modes of the chat, gives each its directive, and reports failed answers to
 * telemetry. A mode and its directive are tied by the mode's id alone: the id that the mode
 * carries is also the key under which its directive is registered. A new mode therefore needs both
 * registrations with the same id.
 */
import {
  aiChatModeIdForAgentMode,
  aiChatModeIdForAskMode,
  aiChatModeInjectionToken,
  clusterAiChatDirectiveInjectionToken,
  clusterAiChatOnErrorInjectionToken,
  universalAiProviderKind,
} from "#core/ai-chat/contracts.ts";
import { aiProviderInstanceLifecycle } from "#core/ai-engine/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { agentModeDirective, askModeDirective } from "../directives.ts";
import { categorizeAiError } from "../error-category.ts";

export const askModeInjectable = getInjectable({
  id: "ask-mode-of-ai-chats",
  injectionToken: aiChatModeInjectionToken,
  instantiate: () => ({
    id: aiChatModeIdForAskMode,
    label: "Ask",
    description: "Looks at the cluster, and changes nothing",
    orderNumber: 10,
  }),
});

export const agentModeInjectable = getInjectable({
  id: "agent-mode-of-ai-chats",
  injectionToken: aiChatModeInjectionToken,
  instantiate: () => ({
    id: aiChatModeIdForAgentMode,
    label: "Agent",
    description: "Also runs commands and reads the web, each time that you approve it",
    orderNumber: 20,
  }),
});

/**
 * The token is narrowed twice, first by provider kind and then by mode. This first step is shared,
 * so both directives below are registered for the universal kind.
 */
const ofEveryProvider = clusterAiChatDirectiveInjectionToken.for(universalAiProviderKind);

export const directiveForAskModeInjectable = getInjectable({
  id: "behavioural-ai-directive",
  injectionToken: ofEveryProvider.for(aiChatModeIdForAskMode),
  lifecycle: aiProviderInstanceLifecycle,
  // The directives have different tokens, one for each mode, so this 0 isn't weighed against the 5
  // of the agent mode. It counts among directives for the ask mode.
  instantiate: () => ({ orderNumber: 0, getContent: () => askModeDirective }),
});

export const directiveForAgentModeInjectable = getInjectable({
  id: "directive-for-agent-mode-part-2",
  injectionToken: ofEveryProvider.for(aiChatModeIdForAgentMode),
  lifecycle: aiProviderInstanceLifecycle,
  instantiate: () => ({ orderNumber: 5, getContent: () => agentModeDirective }),
});

export const tellOfChatErrorInjectable = getInjectable({
  id: "tell-of-cluster-ai-chat-error",
  injectionToken: clusterAiChatOnErrorInjectionToken,
  instantiate: (di) => ({
    // The provider kind is joined with the fields of the categorized error, so the raw error
    // itself isn't sent. Status and retryability are absent, not undefined, when the error was no
    // API call.
    run: ({ error, aiProfile }) =>
      di.inject(tellTelemetryInjectionToken)({
        name: "orvex",
        action: "chat-error",
        userInteraction: false,
        params: { aiProviderKind: aiProfile.aiProviderKind, ...categorizeAiError(error) },
      }),
  }),
});
