/*
 * Tells from the text of an error whether new credentials are needed, as errors reach it in
 * different shapes: objects or bare strings.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { isTokenExpiredErrorInjectionToken } from "./contracts.ts";

const markers = [
  "ExpiredTokenException",
  "ExpiredToken",
  "Token is expired",
  "The security token included in the request is invalid",
  "Credentials not found",
];

/**
 * The case has to match, but the marker may stand anywhere: "Error: Credentials not found" counts.
 */
const hasMarker = (text: unknown) =>
  typeof text === "string" && markers.some((marker) => text.includes(marker));

export const isTokenExpiredErrorInjectable = getInjectable({
  id: "is-token-expired-error",
  injectionToken: isTokenExpiredErrorInjectionToken,
  instantiate: () => (error: unknown) =>
    isObject(error)
      ? ["name", "message", "stack"].some((field) => hasMarker(error[field as keyof typeof error]))
      : hasMarker(error),
});
