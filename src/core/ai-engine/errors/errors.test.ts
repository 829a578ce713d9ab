/*
 * Feeds thrown errors of several shapes through the function that words them for the chat, and
 * compares the whole sentence. The rows also pin the order of its checks.
 */
import { expect, it } from "vitest";
import { AiModelInstantiationError, getUserFriendlyErrorMessage } from "./contracts.ts";

/**
 * The name is assigned because the function tells errors apart by name, not by class.
 */
const getCallError = (statusCode: number, message = "The provider's own words") =>
  Object.assign(new Error(message), { name: "AI_APICallError", statusCode });

// Status goes before text: "fetch failed" in a 503 still gives the sentence for 500 and above,
// while in a 404 it gives the connection advice.
it.each([
  [getCallError(401), "Authentication failed. Please check your API key in Settings."],
  [getCallError(404), "The provider's own words"],
  [
    getCallError(404, "TypeError: fetch failed"),
    "Could not connect to the AI service. Please check your network connection.",
  ],
  [
    getCallError(503, "fetch failed"),
    "The AI service is temporarily unavailable. Please try again shortly.",
  ],
  [getCallError(400, ""), "Something went wrong. Please try again."],
  [
    Object.assign(new Error("Failed after 3 attempts."), {
      name: "AI_RetryError",
      lastError: getCallError(429),
    }),
    "Too many requests. Please wait a moment and try again.",
  ],
  [new AiModelInstantiationError("Choose a model first."), "Choose a model first."],
])("says what to do about %s", (error, message) => {
  expect(getUserFriendlyErrorMessage(error)).toBe(message);
});
