import type {
  AskAiFunctionInvocationRequest,
  AskAiFunctionOutcome,
} from "#core/ask-ai-functions/contracts.ts";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";

/** The id of the conversation whose tool works in a folder. */
export const getAskAiConversationId = (
  getPredictableId: (...parts: readonly string[]) => string,
  directory: string,
): string => getPredictableId("ask-ai-conversation", directory);

type AskAiFunctionInvocation = Omit<AskAiFunctionInvocationRequest, "requestId">;

/**
 * Has the application window run a function for an AI tool. Gives nothing when the window doesn't start it in time.
 * Only in main.
 */
export const invokeAskAiFunctionInApplicationWindowInjectionToken = getServiceInjectionToken<
  (
    invocation: AskAiFunctionInvocation,
    /** Ends the function for whoever waits no longer. */
    signal?: AbortSignal,
  ) => Promise<AskAiFunctionOutcome | undefined>
>("invoke-ask-ai-function-in-application-window");
