/*
 * Gets a new refresh token for a renderer by asking main over a request channel, then waits until
 * the access token seen here is the one main answered with, so that a caller that goes on finds
 * both in step. Failures are logged and come back as an error result instead of being thrown.
 */
import { when } from "mobx";
import {
  getNewRefreshTokenInjectionToken,
  ostrelIdAccessTokenInjectionToken,
} from "#account/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { getRequestChannel, requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { type Result, result } from "#core/utilities/results/result.ts";

type Refreshed = { readonly accessToken: string; readonly refreshToken: string };

/** Asks main to refresh the tokens now. The error says why it can't. */
export const refreshOstrelIdTokensChannel = getRequestChannel<void, Result<Refreshed, string>>(
  "refresh-ostrel-id-tokens",
);

export const waitForRefreshedTokensMsInjectable = make("wait-for-refreshed-tokens-ms", () => 5_000);

export const getNewRefreshTokenInjectable = provide(getNewRefreshTokenInjectionToken, (di) => {
  const request = di.inject(requestFromChannelInjectionToken);
  const logWarning = di.inject(logWarningInjectionToken);
  const accessToken = di.inject(ostrelIdAccessTokenInjectionToken);
  const timeout = di.inject(waitForRefreshedTokensMsInjectable);

  return async () => {
    try {
      const refreshed = await request(refreshOstrelIdTokensChannel);

      if (!refreshed.isOk) {
        logWarning(`Main could not refresh the Ostrel ID tokens: ${refreshed.error}`);

        return refreshed;
      }

      // Running out of time only leaves a warning: the refresh itself has succeeded, so the new
      // refresh token is returned even when the access token here is still the old one.
      await when(() => accessToken.get() === refreshed.value.accessToken, { timeout }).catch(
        (error) =>
          logWarning(
            `The new Ostrel ID tokens did not reach the renderer within ${timeout}ms`,
            error,
          ),
      );

      return result.ok(refreshed.value.refreshToken);
    } catch (error) {
      logWarning("Could not ask main to refresh the Ostrel ID tokens", error);

      return result.error("failed");
    }
  };
});
