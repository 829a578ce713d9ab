/*
 * Carries out the identity server's side of an OpenID Connect sign-in, using the authorization
 * code flow with PKCE. A state and a code verifier go into the address that the browser opens, the
 * verifier only as a hash. The code that comes back is then exchanged for tokens, together with
 * the verifier itself. One sign-in must therefore keep the same redirect address, state and
 * verifier from beginning to end.
 */
import { createHash, randomBytes } from "node:crypto";
import { ostrelPlatformConfigInjectionToken } from "#account/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { openLinkInBrowserInjectionToken } from "#core/desktop-operations/contracts.ts";
import { fetchInjectionToken } from "#core/fetch/contracts.ts";
import { logDebugInjectionToken, logInfoInjectionToken } from "#core/logging/contracts.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { machineIdInjectionToken } from "#storage/machine-id/contracts.ts";
import { setAuthorizationUrlChannel, type TokenResponse } from "../contracts.ts";

export const openIdTokenEndpointInjectable = make("open-id-token-endpoint", (di) => {
  const { keyCloakAuthURL, keyCloakRealm } = di.inject(ostrelPlatformConfigInjectionToken);

  return `${keyCloakAuthURL}/realms/${keyCloakRealm}/protocol/openid-connect/token`;
});

/**
 * 32 bytes become 43 characters of base64url, which need no escaping in a URL and just reach the
 * shortest length that PKCE allows for a verifier.
 */
const createSecret = () => randomBytes(32).toString("base64url");

/** A text that only the browser can know which we have sent to the identity server. */
export const getOpenIdClientStateInjectable = getInjectable({
  id: "get-open-id-client-state",
  causesSideEffects: true,
  // Gives the function and not a text, so each call makes a new secret, even when the injectable
  // is instantiated once.
  instantiate: () => createSecret,
});

/** A text that never leaves main until the code is exchanged: whoever else gets the code can do nothing with it. */
export const getCodeVerifierInjectable = getInjectable({
  id: "get-open-id-code-verifier",
  causesSideEffects: true,
  instantiate: () => createSecret,
});

/**
 * Asynchronous because of the machine id; the function it gives then builds addresses without
 * waiting.
 */
export const getAuthorizationUrlInjectable = make("get-authorization-url", async (di) => {
  const { frontendURL, keyCloakRealm, keyCloakClientId } = di.inject(
    ostrelPlatformConfigInjectionToken,
  );
  const machineId = await di.inject(machineIdInjectionToken);

  return (redirectUri: string, state: string, codeVerifier: string): string => {
    // The browser goes through frontendURL, whereas the exchange of the code goes to
    // keyCloakAuthURL.
    const url = new URL(`${frontendURL}/auth/realms/${keyCloakRealm}/protocol/openid-connect/auth`);
    url.search = new URLSearchParams({
      client_id: keyCloakClientId,
      scope: "openid offline_access",
      response_type: "code",
      redirect_uri: redirectUri,
      state,
      response_mode: "query",
      machine_id: machineId,
      code_challenge: createHash("sha256").update(codeVerifier).digest("base64url"),
      code_challenge_method: "S256",
    }).toString();

    return url.href;
  };
});

/**
 * The redirect address and the verifier must be those of the authorization request, or the
 * identity server refuses the exchange.
 */
type Code = {
  readonly authorizationCode: string;
  readonly redirectUrl: string;
  readonly codeVerifier: string;
};

/** Exchanges the code that the browser has brought for the user's tokens. */
export const getTokensInjectable = make("get-tokens", (di) => {
  const fetch = di.inject(fetchInjectionToken);
  const logDebug = di.inject(logDebugInjectionToken);
  const tokenEndpoint = di.inject(openIdTokenEndpointInjectable);
  const { keyCloakClientId } = di.inject(ostrelPlatformConfigInjectionToken);

  return async ({
    authorizationCode,
    redirectUrl,
    codeVerifier,
  }: Code): Promise<Result<TokenResponse>> => {
    logDebug(
      `Fetching auth tokens from ${tokenEndpoint} using redirect_uri: ${redirectUrl} and client_id: ${keyCloakClientId}`,
    );
    const response = await fetch(tokenEndpoint, {
      method: "POST",
      body: new URLSearchParams({
        code: authorizationCode,
        grant_type: "authorization_code",
        client_id: keyCloakClientId,
        redirect_uri: redirectUrl,
        code_verifier: codeVerifier,
      }),
    });
    // A failed fetch is passed on as it is, and reading the body gives a result too, so the one
    // check below covers both.
    const answer = response.isOk ? await response.value.json() : response;

    if (!answer.isOk) {
      return answer;
    }

    // JSON null parses without an error, so an ok result can still hold no tokens.
    return answer.value
      ? result.ok(answer.value as TokenResponse)
      : result.error(new Error("Tokens missing from response"));
  };
});

/** Opens the identity server's page in the user's browser, and tells windows its address. */
export const showAuthModalInjectable = make(
  "show-auth-modal",
  (di) =>
    async (redirectUrl: string, state: string, codeVerifier: string): Promise<void> => {
      const getAuthorizationUrl = await di.inject(getAuthorizationUrlInjectable);
      const url = getAuthorizationUrl(redirectUrl, state, codeVerifier);
      di.inject(logInfoInjectionToken)(`Showing auth modal with authorizationUrl ${url}`);
      // Sent before the browser is opened, so that windows have the address even if opening it
      // fails.
      di.inject(sendMessageToChannelInjectionToken)(setAuthorizationUrlChannel, url);
      await di.inject(openLinkInBrowserInjectionToken)(url);
    },
);
