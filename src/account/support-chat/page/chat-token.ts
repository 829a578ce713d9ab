/*
 * Trades the user's access token at the platform's endpoint for the token that the support chat
 * needs. The access token is read at the time of each call, so a renewed one is picked up. On
 * failure the user gets a notification, the log gets an entry and the caller gets `undefined`.
 */
import {
  getPlatformConfigForEnvironmentInjectionToken,
  ostrelIdAccessTokenInjectionToken,
} from "#account/contracts.ts";
import { ostrelBuildEnvironmentInjectionToken } from "#core/application/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { fetchInjectionToken, StatusCodeError } from "#core/fetch/contracts.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { isErrorObject } from "#core/utilities/errors/errors.ts";
import { json } from "#core/utilities/parsers/json.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";

type Answer = { readonly statusCode?: number; readonly access_token?: string };

/**
 * The body can carry a refusal in its own `statusCode`. A code that isn't listed here doesn't
 * count as one.
 */
const refusals: Readonly<Record<number, string>> = {
  403: "Unauthorized",
  500: "Internal Server Error",
};

export const getJwtTokenEndpointInjectable = make("get-jwt-token-endpoint", (di) => {
  // Every build other than production uses the development platform.
  const isProduction = di.inject(ostrelBuildEnvironmentInjectionToken) === "production";
  const { apiEndpointURL } = di.inject(getPlatformConfigForEnvironmentInjectionToken)(
    isProduction ? "production" : "development",
  );

  return `${apiEndpointURL}/zendesk-jwt`;
});

/** The token by which the vendor knows the user. The user's own token never leaves the window for that. */
export const getJWTInjectable = make("get-jwt", (di) => {
  const fetch = di.inject(fetchInjectionToken);
  const endpoint = di.inject(getJwtTokenEndpointInjectable);
  const accessToken = di.inject(ostrelIdAccessTokenInjectionToken);

  return async (): Promise<string | undefined> => {
    try {
      const response = await fetch(endpoint, {
        method: "POST",
        headers: { authorization: `Bearer ${accessToken.get()}` },
      });
      // A response with an error status may still say in its body why, so the body is parsed.
      // Other failures, such as a lost connection, have none and throw in `unwrapResult`.
      const content =
        !response.isOk && response.error instanceof StatusCodeError
          ? json.parse(response.error.body ?? "")
          : await unwrapResult(response).json();
      const { statusCode, access_token } = unwrapResult(content) as Answer;
      // Without a `statusCode` the lookup uses 0, which has no entry, so the answer passes.
      const refusal = refusals[statusCode ?? 0];

      if (refusal) {
        throw new Error(refusal);
      }

      return access_token;
    } catch (error) {
      // A thrown value that isn't an error has no message to show, and the notification then
      // leaves out its second part.
      const message = isErrorObject(error) ? error.message : "";
      di.inject(showErrorNotificationInjectionToken)(
        `Failed to authenticate for support. ${message && `Error: ${message}`}`,
      );
      di.inject(logErrorInjectionToken)(`Failed to authenticate for support: ${message}`);

      return undefined;
    }
  };
});
