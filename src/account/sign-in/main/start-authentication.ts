/*
 * Runs one browser sign-in from start to end and lets request channels start or cancel it. A start
 * makes its own state and code verifier, ends the sign-in that is still pending, and has a
 * callback server running before the address is shown, since that address needs the server's
 * redirect URL. The outcome is a promise that the code exchange, a refusal or a cancellation can
 * settle, and the first of them wins. Successive sign-ins share the pending object, whose cancel
 * function is replaced by each start.
 */
import { noop } from "es-toolkit";
import { updateOstrelIdTokenInjectionToken } from "#account/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { logErrorInjectionToken, logWarningInjectionToken } from "#core/logging/contracts.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { createAbortError } from "#core/utilities/errors/errors.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import {
  cancelAuthenticationChannel,
  startAuthenticationChannel,
  type TokenResponse,
} from "../contracts.ts";
import { startAuthCallbackServerInjectable } from "./callback-server.ts";
import {
  getCodeVerifierInjectable,
  getOpenIdClientStateInjectable,
  getTokensInjectable,
  showAuthModalInjectable,
} from "./identity-server.ts";

/** Ends the sign-in that is under way, if there is one. */
export const pendingAuthenticationInjectable = make("pending-authentication", () => ({
  cancel: noop as () => void,
}));

/** Signs the user in, in their browser. It lasts as long as they take, or until they start once more. */
export const startAuthenticationInjectable = make("start-authentication", (di) => {
  const startCallbackServer = di.inject(startAuthCallbackServerInjectable);
  const getTokens = di.inject(getTokensInjectable);
  const logError = di.inject(logErrorInjectionToken);
  const logWarning = di.inject(logWarningInjectionToken);
  const pending = di.inject(pendingAuthenticationInjectable);

  return async (): Promise<Result<TokenResponse>> => {
    const outcome = Promise.withResolvers<Result<TokenResponse>>();
    const state = di.inject(getOpenIdClientStateInjectable)();
    const codeVerifier = di.inject(getCodeVerifierInjectable)();
    // The signal isn't handed to the exchange, so a cancellation doesn't interrupt that request.
    // It is looked at once the tokens have come.
    const ending = new AbortController();
    // This has to come before the assignment below, which overwrites the only way to end the older
    // sign-in. Its caller then gets an abort error.
    pending.cancel();
    pending.cancel = () => {
      ending.abort();
      outcome.resolve(result.error(createAbortError()));
    };

    const signIn = async (authorizationCode: string) => {
      try {
        const tokens = await getTokens({
          authorizationCode,
          redirectUrl: server.redirectUrl,
          codeVerifier,
        });

        if (ending.signal.aborted) {
          // Somebody else may have signed in while the code was exchanged.
          return result.error(new Error("The sign-in was cancelled"));
        }

        if (tokens.isOk) {
          await di.inject(updateOstrelIdTokenInjectionToken)(tokens.value);
        } else {
          logError("Failed retrieve authentication tokens", tokens.error);
        }

        // Comes after the tokens have been passed on, so a caller that sees success knows that the
        // update is done.
        outcome.resolve(tokens);

        return tokens;
      } catch (error) {
        logError("Failed to keep the authentication tokens", error);
        outcome.resolve(result.error(error));
        throw error;
      }
    };

    const server = await startCallbackServer(
      {
        onCode: signIn,
        onRefusal: (reason) => outcome.resolve(result.error(new Error(reason))),
      },
      state,
    );

    try {
      // Windows show the address, so that the user can also open it by hand.
      await di
        .inject(showAuthModalInjectable)(server.redirectUrl, state, codeVerifier)
        .catch((error) => logWarning("Could not open the browser to sign in", error));

      // The `await` matters here: without it the `finally` block would stop the server at once,
      // while the user is still signing in.
      return await outcome.promise;
    } finally {
      await server.stop();
    }
  };
});

export const startAuthenticationChannelListenerInjectable = getRequestChannelListenerInjectable({
  channel: startAuthenticationChannel,
  getHandler: (di) => di.inject(startAuthenticationInjectable),
});

export const cancelAuthenticationChannelListenerInjectable = getRequestChannelListenerInjectable({
  channel: cancelAuthenticationChannel,
  getHandler: (di) => () => di.inject(pendingAuthenticationInjectable).cancel(),
});
