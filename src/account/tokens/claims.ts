/*
 * Derives what the rest of the program may know about the account from one observable box, which
 * holds the open token store or undefined. The computed values read the box first and the store
 * second, so they follow both the opening of a store and a change of its tokens. Claims can be
 * overlaid for display through a second box, which touches neither the store nor the user id taken
 * from it. New tokens go the other way, through the update function, into whichever store the box
 * holds at that moment.
 */
import { computed, type IComputedValue, observable, runInAction } from "mobx";
import {
  authTokenStoreStateInjectionToken,
  hasAccessTokenInjectionToken,
  isVardaneUserInjectionToken,
  ostrelIdAccessTokenInjectionToken,
  ostrelIdRefreshTokenInjectionToken,
  substituteOstrelIdTokenClaimsInjectionToken,
  updateOstrelIdTokenInjectionToken,
  userGivenNameInjectionToken,
} from "#account/contracts.ts";
import {
  ostrelIdDecodedTokenInjectionToken,
  ostrelIdIsAuthenticatedInjectionToken,
  ostrelIdPreferredUsernameInjectionToken,
  ostrelIdUserIdInjectionToken,
  type TokenClaims,
} from "#core/account/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import type { InjectionToken2 } from "#core/container/injection-token.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import type { AuthTokenStore } from "./auth-token-store.ts";

/**
 * Shallow, because only which store is held matters here; the tokens inside are observed through
 * the store itself.
 */
export const authTokenStoreStateInjectable = provide(authTokenStoreStateInjectionToken, () =>
  observable.box<AuthTokenStore | undefined>(undefined, { deep: false }),
);

/** What a value is while no store is open is told by `read` as well. */
const provideFromStore = <Value>(
  token: InjectionToken2<() => IComputedValue<Value>>,
  read: (store: AuthTokenStore | undefined) => NoInfer<Value>,
) =>
  provide(token, (di) => {
    // The box is injected once but read inside the computed, since a store is usually put there
    // only later. A value read here would stay that of the missing store.
    const state = di.inject(authTokenStoreStateInjectionToken);

    return computed(() => read(state.get()));
  });

export const ostrelIdAccessTokenInjectable = provideFromStore(
  ostrelIdAccessTokenInjectionToken,
  (store) => store?.access_token,
);

export const ostrelIdRefreshTokenInjectable = provideFromStore(
  ostrelIdRefreshTokenInjectionToken,
  (store) => store?.refresh_token,
);

export const ostrelIdUserIdInjectable = provideFromStore(
  ostrelIdUserIdInjectionToken,
  (store) => store?.userId,
);

export const ostrelIdPreferredUsernameInjectable = provideFromStore(
  ostrelIdPreferredUsernameInjectionToken,
  (store) => store?.preferred_username,
);

/**
 * Observers get false, not undefined, until a store is open.
 */
export const ostrelIdIsAuthenticatedInjectable = provideFromStore(
  ostrelIdIsAuthenticatedInjectionToken,
  (store) => store?.authenticated ?? false,
);

export const hasAccessTokenInjectable = provideFromStore(
  hasAccessTokenInjectionToken,
  (store) => store?.access_token !== "",
);

export const userGivenNameInjectable = provideFromStore(
  userGivenNameInjectionToken,
  (store) => store?.decodedToken?.given_name,
);

/**
 * Null stands for no substitution.
 */
export const substitutedClaimsInjectable = make("substituted-ostrel-id-token-claims", () =>
  observable.box<TokenClaims | null>(null, { deep: false }),
);

/**
 * Replaces the former substitution as a whole and doesn't merge with it; null takes it away.
 */
export const substituteClaimsInjectable = provide(
  substituteOstrelIdTokenClaimsInjectionToken,
  (di) => (claims) => runInAction(() => di.inject(substitutedClaimsInjectable).set(claims)),
);

export const ostrelIdDecodedTokenInjectable = provide(ostrelIdDecodedTokenInjectionToken, (di) => {
  const state = di.inject(authTokenStoreStateInjectionToken);
  const substitution = di.inject(substitutedClaimsInjectable);

  return computed(() => {
    const claims = state.get()?.decodedToken;
    const substituted = substitution.get();

    return claims && substituted ? { ...claims, ...substituted } : claims;
  });
});

export const isVardaneUserInjectable = provide(isVardaneUserInjectionToken, (di) => {
  const claims = di.inject(ostrelIdDecodedTokenInjectionToken);
  const domain = di.inject(buildSettingInjectionToken, "OSTREL_MAKER_EMAIL_DOMAIN");

  return computed(() => Boolean(domain) && (claims.get()?.email?.endsWith(`@${domain}`) ?? false));
});

export const updateTokenInjectable = provide(updateOstrelIdTokenInjectionToken, (di) => {
  const state = di.inject(authTokenStoreStateInjectionToken);

  return async (tokens) => {
    const store = state.get();

    // Fails loudly, as the caller would otherwise take the tokens for stored.
    if (!store) {
      throw new Error("authTokenStore not initialized");
    }

    await store.updateToken(tokens);
  };
});
