/*
 * Turns whatever ended an answer into a small record for statistics: a category, a shortened
 * message and, for failed API calls, the status and whether a retry makes sense. The checks run
 * from the error's name over its text to the HTTP status, and the first match decides, so their
 * order matters.
 */
import { getCauseOfAiError, isNetworkError } from "#core/ai-engine/errors/contracts.ts";
import { blankCredentials } from "#core/utilities/texts/blank-credentials.ts";
import { isObject } from "#core/utilities/values/defined.ts";

type AiErrorCategory = {
  readonly category: string;
  readonly errorMessage: string;
  readonly httpStatusCode?: number;
  readonly isRetryable?: boolean;
};

const categoryByName: Readonly<Record<string, string>> = {
  "ai-model-instantiation-error": "model-config",
  AI_LoadAPIKeyError: "load-api-key",
  AI_NoContentGeneratedError: "empty-response",
};

/**
 * Named statuses come first and the rest is split at 500: 503 gives "server", while 400 or 422
 * gives "request".
 */
const getCategoryOfStatus = (status: number) => {
  switch (status) {
    case 401:
    case 403:
      return "authentication";
    case 404:
      return "not-found";
    case 408:
      return "timeout";
    case 413:
      return "length";
    case 429:
      return "rate-limit";
    default:
      return status >= 500 ? "server" : "request";
  }
};

/** Providers put into their messages what the user has sent them. */
const toErrorMessage = (message: string) => blankCredentials(message).slice(0, 200);

/** Says what kind of error ended an answer, for statistics. */
export const categorizeAiError = (thrown: unknown): AiErrorCategory => {
  const error = getCauseOfAiError(thrown);
  // Anything can be thrown, so the fields count as unknown and each is checked by type before use.
  // A value that is no object leaves them all undefined, and its message becomes "Unknown error".
  const { name, message, statusCode, isRetryable } = (isObject(error) ? error : {}) as {
    readonly [Property in "name" | "message" | "statusCode" | "isRetryable"]?: unknown;
  };
  const text = typeof message === "string" ? message : "";
  // Credentials are blanked before the cut to 200 characters. The other way round, one that
  // straddles the cut could lose the part by which it is recognized.
  const errorMessage = toErrorMessage(text || "Unknown error");
  const byName = typeof name === "string" ? categoryByName[name] : undefined;

  if (byName) {
    return { category: byName, errorMessage };
  }

  // Stands before the check for API errors, so a 400 with this wording counts as "length" and not
  // as "request". Its status is then not reported.
  if (text.includes("excessive data")) {
    return { category: "length", errorMessage };
  }

  if (name === "AI_APICallError") {
    return {
      category: typeof statusCode === "number" ? getCategoryOfStatus(statusCode) : "api-call",
      errorMessage,
      ...(typeof statusCode === "number" && { httpStatusCode: statusCode }),
      ...(typeof isRetryable === "boolean" && { isRetryable }),
    };
  }

  // Looks at the full text rather than at errorMessage, which may have lost the telling words to
  // the cut.
  return { category: isNetworkError(text) ? "network" : "unknown", errorMessage };
};
