/*
 * Runs one Google sign-in and turns its outcome into a result. It starts a local server, sends the
 * user to Google with a PKCE challenge and a random state, waits for the redirect, swaps the code
 * for tokens and reads the email from the verified ID token. The wait hangs on one promise, which
 * the server, the time limit and the abort signal can each settle; the first of them wins. The
 * server has to start first, since its port is part of the default redirect address.
 */
import type { CodeChallengeMethod } from "google-auth-library";
import {
  categorizeGkeError,
  gkeOauthCancelledMessage,
  gkeOauthIncompleteTokenMessage,
  gkeOauthMissingEmailMessage,
  gkeOauthStateMismatchMessage,
  gkeOauthTimedOutMessage,
} from "#clouds/google/errors/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { openLinkInBrowserInjectionToken } from "#core/desktop-operations/contracts.ts";
import { logErrorInjectionToken, logInfoInjectionToken } from "#core/logging/contracts.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { result } from "#core/utilities/results/result.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { createGoogleClientInjectionToken, gkeOauthClientIdInjectionToken } from "./contracts.ts";
import {
  type Callback,
  type LoopbackServer,
  startGkeOauthLoopbackServerInjectable,
} from "./loopback-server.ts";

/**
 * Five minutes in milliseconds, 300,000, counted from when the local server has started.
 */
const timeLimit = 5 * 60_000;

const scopes = ["openid", "email", "https://www.googleapis.com/auth/cloud-platform"];

type GkeOauthFlowOptions = {
  readonly redirectUri?: string | undefined;
  readonly signal?: AbortSignal;
  /** Told the address before it is opened in the browser. */
  readonly onAuthorizationUrl?: (url: string) => void;
};

/** Lets the user sign in by his browser. Never rejects. */
export const runGkeOauthFlowInjectable = make("run-gke-oauth-flow", (di) => {
  const startGkeOauthLoopbackServer = di.inject(startGkeOauthLoopbackServerInjectable);
  const logInfo = di.inject(logInfoInjectionToken);

  return async ({ redirectUri, signal, onAuthorizationUrl }: GkeOauthFlowOptions = {}) => {
    const state = crypto.randomUUID();
    const startedAt = Date.now();
    logInfo("Starting GKE OAuth flow");

    const callback = Promise.withResolvers<Callback>();
    // It may be rejected before anybody waits for it.
    callback.promise.catch(noop);
    // Has an effect only while the promise is unsettled. An abort during the token exchange is
    // noticed by checkCancellation instead.
    const cancel = () => callback.reject(new Error(gkeOauthCancelledMessage));
    signal?.addEventListener("abort", cancel, { once: true });

    // A signal that was aborted before the listener was added doesn't fire again, so its flag has
    // to be read as well.
    const checkCancellation = () => {
      if (signal?.aborted) {
        throw new Error(gkeOauthCancelledMessage);
      }
    };

    let server: LoopbackServer | undefined;
    let clearTimeLimit = noop;

    try {
      server = await startGkeOauthLoopbackServer(callback.resolve, callback.reject, state);
      clearTimeLimit = di.inject(setControlledTimeoutInjectionToken)(
        () => callback.reject(new Error(gkeOauthTimedOutMessage)),
        timeLimit,
      );
      const client = await di.inject(createGoogleClientInjectionToken)({
        redirectUri: redirectUri ?? server.redirectUrl,
      });
      // The verifier stays here until getToken, and only the challenge made from it goes into the
      // address. Google compares the two when the code is exchanged.
      const { codeVerifier, codeChallenge = "" } = await client.generateCodeVerifierAsync();
      // Offline access with forced consent makes Google issue a refresh token even to a user who
      // has consented before. Without one, the check after getToken fails the sign-in.
      const url = client.generateAuthUrl({
        access_type: "offline",
        prompt: "consent",
        scope: scopes,
        state,
        code_challenge: codeChallenge,
        code_challenge_method: "S256" as CodeChallengeMethod,
      });
      onAuthorizationUrl?.(url);
      checkCancellation();
      await di.inject(openLinkInBrowserInjectionToken)(url);
      const { code, state: returnedState } = await callback.promise;

      // The server hands over a code with whatever state came along, so the two states are
      // compared here, before the code is exchanged.
      if (returnedState !== state) {
        throw new Error(gkeOauthStateMismatchMessage);
      }

      logInfo("GKE OAuth callback received, exchanging code for tokens");
      const {
        tokens: { id_token, refresh_token, access_token, expiry_date },
      } = await client.getToken({ code, codeVerifier });

      if (!id_token || !refresh_token || !access_token) {
        throw new Error(gkeOauthIncompleteTokenMessage);
      }

      const ticket = await client.verifyIdToken({
        idToken: id_token,
        audience: di.inject(gkeOauthClientIdInjectionToken),
      });
      const accountId = ticket.getPayload()?.email;

      if (!accountId) {
        throw new Error(gkeOauthMissingEmailMessage);
      }

      checkCancellation();
      logInfo("GKE OAuth flow completed successfully");

      // The expiry date is a moment in milliseconds, while expiresIn is a span in seconds, rounded
      // up: 3,598,200 ms ahead gives 3599. Without a date it is 0.
      return result.ok({
        accountId,
        refreshToken: refresh_token,
        accessToken: access_token,
        expiresIn: expiry_date ? Math.ceil((expiry_date - Date.now()) / 1000) : 0,
      });
    } catch (error) {
      if (categorizeGkeError(error) === "cancelled") {
        logInfo("GKE OAuth flow cancelled");
      } else {
        const message = formatUnknownError(error);
        di.inject(logErrorInjectionToken)(`GKE OAuth flow failed: ${message}`);
      }

      // callbackSeen is also false when the server itself failed to start.
      return result.error({
        error,
        waitedMs: Date.now() - startedAt,
        callbackSeen: server?.requestSeen() ?? false,
      });
    } finally {
      signal?.removeEventListener("abort", cancel);
      clearTimeLimit();
      await server?.stop();
    }
  };
});
