/*
 * Trades a refresh token for new tokens at an OAuth token endpoint. The answer is handed on only
 * after its shape and, where a user id is given, its owner have been checked. Failures are thrown,
 * and a refusal of the refresh token has an error class of its own, so callers can tell it from a
 * failure that may pass.
 */
import { type FetchInit, type FetchResponse, StatusCodeError } from "#core/fetch/contracts.ts";
import { json } from "#core/utilities/parsers/json.ts";
import { decodeJwt } from "#core/utilities/parsers/jwt.ts";
import type { Result } from "#core/utilities/results/result.ts";
import { unwrapResult, unwrapResultOrUndefined } from "#core/utilities/results/unwrap-result.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { hasStringProperty, hasTypedProperty, isNumber } from "#core/utilities/values/guards.ts";

export type Fetch = (address: string, init?: FetchInit) => Promise<Result<FetchResponse>>;

/** The identity server refuses the refresh token: the user has to sign in again. */
export class InvalidGrantError extends Error {
  override readonly name = "InvalidGrantError";
}

type RefreshedTokens = {
  readonly access_token: string;
  readonly id_token: string;
  readonly refresh_token: string;
  /** In seconds. */
  readonly expires_in: number;
};

/**
 * An answer without a new refresh token is rejected as a whole, even when its access token is
 * there.
 */
const isRefreshedTokens = (answer: unknown): answer is RefreshedTokens =>
  isObject(answer) &&
  hasTypedProperty(answer, "expires_in", isNumber) &&
  hasStringProperty(answer, "access_token") &&
  hasStringProperty(answer, "refresh_token") &&
  hasStringProperty(answer, "id_token");

/**
 * Gives undefined for whatever isn't a refusal, such as an error without a status code, a body
 * that isn't JSON or another OAuth error. The original error is then thrown.
 */
const toInvalidGrantError = (error: unknown) => {
  const answer =
    error instanceof StatusCodeError && unwrapResultOrUndefined(json.parse(error.body ?? ""));

  if (
    !isObject(answer) ||
    !hasStringProperty(answer, "error") ||
    !answer.error.includes("invalid_grant")
  ) {
    return undefined;
  }

  return new InvalidGrantError(
    hasStringProperty(answer, "error_description") ? answer.error_description : answer.error,
  );
};

/**
 * The default signal is made anew for each call, so the time runs from the call on.
 */
const timeLimit = 6_000;

/** Asks the identity server for new tokens, by a refresh token. */
export const refreshTokens = async (
  fetch: Fetch,
  {
    refreshToken,
    userId,
    clientId,
    tokenEndpoint,
    signal = AbortSignal.timeout(timeLimit),
  }: {
    readonly refreshToken: string;
    /** Whose it is. Tokens of anybody else are refused. */
    readonly userId: string | undefined;
    readonly clientId: string;
    readonly tokenEndpoint: string;
    /** Ends it in the place of the usual time limit. */
    readonly signal?: AbortSignal;
  },
): Promise<RefreshedTokens> => {
  const response = await fetch(tokenEndpoint, {
    method: "POST",
    body: new URLSearchParams({
      grant_type: "refresh_token",
      refresh_token: refreshToken,
      client_id: clientId,
    }),
    signal,
  });

  if (!response.isOk) {
    throw toInvalidGrantError(response.error) ?? response.error;
  }

  const answer = unwrapResult(await response.value.json());

  if (!isRefreshedTokens(answer)) {
    throw new Error("Invalid token response");
  }

  // Without a user id there is nothing to compare, and the tokens pass whoever owns them.
  if (userId && decodeJwt(answer.access_token).sub !== userId) {
    throw new Error("The identity server has answered with the tokens of another user");
  }

  return answer;
};
