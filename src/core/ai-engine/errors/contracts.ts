import { isObject } from "#core/utilities/values/defined.ts";

/** Says why there is no model to answer. */
export class AiModelInstantiationError extends Error {
  override readonly name = "ai-model-instantiation-error";
}

const networkMarkers = [
  "ECONNRESET",
  "ECONNREFUSED",
  "ENOTFOUND",
  "ETIMEDOUT",
  "ENETUNREACH",
  "EAI_AGAIN",
  "fetch failed",
  "network error",
  "socket hang up",
];

/** Whether a message tells that the service could not be reached. */
export const isNetworkError = (message: string): boolean =>
  networkMarkers.some((marker) => message.toLowerCase().includes(marker.toLowerCase()));

/** The error that was thrown, without the wrapping that it got when all attempts had failed. */
export const getCauseOfAiError = (error: unknown): unknown =>
  isObject(error) && "name" in error && error.name === "AI_RetryError" && "lastError" in error
    ? getCauseOfAiError(error.lastError)
    : error;

/** Says in the chat why there is no answer, and what to do about it. */
export const getUserFriendlyErrorMessage = (thrown: unknown): string => {
  const error = getCauseOfAiError(thrown);
  const { name, statusCode, message } = (isObject(error) ? error : {}) as {
    readonly name?: unknown;
    readonly statusCode?: unknown;
    readonly message?: unknown;
  };
  const text = typeof message === "string" ? message : "";

  if (name === "AI_LoadAPIKeyError") {
    return "API key not found. Please configure your AI provider in Settings.";
  }

  if (name === "AI_APICallError" && typeof statusCode === "number") {
    if (statusCode === 401 || statusCode === 403) {
      return "Authentication failed. Please check your API key in Settings.";
    }

    if (statusCode === 429) {
      return "Too many requests. Please wait a moment and try again.";
    }

    if (statusCode >= 500) {
      return "The AI service is temporarily unavailable. Please try again shortly.";
    }
  }

  if (isNetworkError(text)) {
    return "Could not connect to the AI service. Please check your network connection.";
  }

  return text || "Something went wrong. Please try again.";
};
