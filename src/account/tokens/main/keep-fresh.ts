/*
 * Wires the token refresher to the store, the identity server and the network, and runs it while a
 * user is signed in. Signing in or out flips a computed value, which starts or stops the
 * refresher. It asks for tokens through the client below and hands them back through callbacks
 * that write them to the store, from where they reach the observers. Requests from windows go to
 * the same refresher, and callers who need an access token for an address get it here too.
 */
import { reaction } from "mobx";
import {
  authTokenStoreStateInjectionToken,
  getUsableAccessTokenInjectionToken,
  ostrelPlatformConfigInjectionToken,
} from "#account/contracts.ts";
import { ostrelIdIsAuthenticatedInjectionToken } from "#core/account/contracts.ts";
import { onLoadOfApplicationInjectionToken } from "#core/application/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { fetchInjectionToken } from "#core/fetch/contracts.ts";
import { prefixedLoggerInjectable } from "#core/logging/contracts.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { configuredProxyAgentInjectionToken } from "#settings/proxies/main/contracts.ts";
import { getAccessToken } from "../access-token.ts";
import { type AuthTokenStore, getDecodedAccessToken } from "../auth-token-store.ts";
import { refreshOstrelIdTokensChannel } from "../refresh-request.ts";
import { InvalidGrantError, refreshTokens } from "../refresh-tokens.ts";
import { delayUntilHopeInjectable } from "./delay-until-hope.ts";
import { getNetworkStatusIteratorInjectable } from "./network-status.ts";
import { type OpenIdClient, TokenRefresher } from "./token-refresher.ts";

/** How long a window waits for an answer to its request for new tokens. */
const refreshRequestTimeoutMs = 20_000;

/**
 * The address and client id are taken from the configuration when the client is made, the user id
 * anew at each refresh.
 */
export const openIdClientInjectable = make("open-id-client", (di): OpenIdClient => {
  const fetch = di.inject(fetchInjectionToken);
  const { tokenIssuerURL, keyCloakClientId } = di.inject(ostrelPlatformConfigInjectionToken);
  const storeState = di.inject(authTokenStoreStateInjectionToken);

  return {
    refresh: async (refreshToken, signal) => {
      const tokens = await refreshTokens(fetch, {
        refreshToken,
        userId: storeState.get()?.userId,
        clientId: keyCloakClientId,
        tokenEndpoint: `${tokenIssuerURL}/protocol/openid-connect/token`,
        signal,
      });

      // The claims are decoded from the id token, and only when asked for. A token that can't be
      // decoded gives undefined, not an error.
      return { ...tokens, claims: () => getDecodedAccessToken(tokens.id_token) ?? undefined };
    },
  };
});

export const tokenRefresherInjectable = make("token-refresher", (di) => {
  const storeState = di.inject(authTokenStoreStateInjectionToken);
  const logger = di.inject(prefixedLoggerInjectable, "TOKEN-REFRESHER");

  /** A change counts at once. That it can't be written, as on a full disk, must not end the refreshing. */
  const keep = (change: (store: AuthTokenStore) => Promise<void>) => {
    // With no store open, the change is dropped without a word.
    const store = storeState.get();

    if (store) {
      change(store).catch((error) => logger.error("Could not write the account's tokens", error));
    }
  };

  // The store is passed as functions that look into the box at each call, so the refresher sees a
  // reopened store and the latest tokens without being made again.
  return new TokenRefresher({
    getDecodedAccessToken: () => storeState.get()?.decodedToken,
    getRefreshToken: () => storeState.get()?.refresh_token,
    isAuthenticated: () => storeState.get()?.authenticated ?? false,
    healthCheckUrl: di.inject(ostrelPlatformConfigInjectionToken).tokenIssuerURL,
    // Looked up when a client is needed, not when the refresher is made.
    getOpenIdClient: async () => di.inject(openIdClientInjectable),
    // A new refresh token also clears the mark of refusal: if "r1" was refused and "r2" arrives,
    // the store holds "r2" unmarked. The same "r1" again would keep its mark.
    onNewTokens: (tokens) => keep((store) => store.updateToken(tokens)),
    onRefreshTokenError: (error) => {
      logger.warn(`Could not refresh the tokens: ${formatUnknownError(error)}`);

      // Only a refusal by the identity server marks the refresh token. A timeout or a lost network
      // says nothing about it, so it stays fit for another try.
      if (error instanceof InvalidGrantError) {
        keep((store) => store.updateRefreshTokenInvalidGrant(true));
      }
    },
    getNetworkStatusIterator: di.inject(getNetworkStatusIteratorInjectable),
    logger,
    delay: di.inject(delayUntilHopeInjectable),
    refreshRequestTimeoutMs,
    agent: di.inject(configuredProxyAgentInjectionToken),
  });
});

/** Refreshes the tokens for as long as somebody is signed in. */
export const keepTokensFreshInjectable = getInjectable({
  id: "keep-tokens-fresh",
  injectionToken: onLoadOfApplicationInjectionToken,
  instantiate: (di) => ({
    run: () => {
      const isAuthenticated = di.inject(ostrelIdIsAuthenticatedInjectionToken);
      const withOrphanPromise = di.inject(withOrphanPromiseForInjectionToken)("keep-tokens-fresh");
      const follow = withOrphanPromise((isSignedIn: boolean) => {
        // Injected on the first change, so that nothing is set up for refreshing before somebody
        // signs in.
        const refresher = di.inject(tokenRefresherInjectable);

        return isSignedIn ? refresher.start() : refresher.stop("sign-out");
      });

      // Reacts when the boolean flips, not when tokens change. A refresh swaps the access token
      // but leaves the value true, so it doesn't start the refresher over. With no issuer address
      // there is nobody to ask, and the value stays false.
      reaction(
        () =>
          isAuthenticated.get() &&
          Boolean(di.inject(ostrelPlatformConfigInjectionToken).tokenIssuerURL),
        follow,
      );
    },
  }),
});

export const refreshOstrelIdTokensListenerInjectable = getRequestChannelListenerInjectable({
  channel: refreshOstrelIdTokensChannel,
  // Uses the refresher that also works on schedule, so that both share its state.
  getHandler: (di) => () => di.inject(tokenRefresherInjectable).requestRefresh(),
});

export const getUsableAccessTokenInjectable = provide(
  getUsableAccessTokenInjectionToken,
  (di) => async (url) => {
    // Taken at each call, as the store may open or be replaced between two. Until one is open the
    // answer is an empty string, not an error.
    const authTokenStore = di.inject(authTokenStoreStateInjectionToken).get();

    return authTokenStore
      ? getAccessToken({
          authTokenStore,
          url,
          delay: di.inject(delayUntilHopeInjectable),
          // A function, so that a skew the refresher learns during the wait still counts.
          getTimeSkew: () => di.inject(tokenRefresherInjectable).timeSkew,
        })
      : "";
  },
);
