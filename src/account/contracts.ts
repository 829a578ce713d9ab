import type { IComputedValue, IObservableValue } from "mobx";
import type { TokenClaims } from "#core/account/contracts.ts";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getSharedFunction } from "#core/shared-functions/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { VovuraVarevStatusStore } from "./status/stores.ts";
import type { AuthTokenStore, Tokens } from "./tokens/auth-token-store.ts";

// Who is signed in is told by `core/account/`, for features of every floor.

// The tokens of the signed-in user

/** The token by which the platform knows whose request it gets. Nothing while nobody is signed in. */
export const ostrelIdAccessTokenInjectionToken =
  getServiceInjectionToken<IComputedValue<string | undefined>>("ostrel-id-access-token");

export const ostrelIdRefreshTokenInjectionToken =
  getServiceInjectionToken<IComputedValue<string | undefined>>("ostrel-id-refresh-token");

/** Whether somebody may be signed in: false only once it is certain that nobody is. */
export const hasAccessTokenInjectionToken =
  getServiceInjectionToken<IComputedValue<boolean>>("has-access-token");

/** Takes over what the identity server has answered. Rejects while the tokens can't be kept. */
export const updateOstrelIdTokenInjectionToken =
  getServiceInjectionToken<(tokens: Partial<Tokens>) => Promise<void>>("update-ostrel-id-token");

/** Asks main to refresh the tokens, waits until they are here, and gives the new refresh token. */
export const getNewRefreshTokenInjectionToken = getServiceInjectionToken<
  () => Promise<Result<string, string>>
>("get-new-refresh-token-injection-token");

/** Gives main an access token for a request to an address, as soon as there is one that is still good. */
export const getUsableAccessTokenInjectionToken =
  getServiceInjectionToken<(url?: string) => Promise<string>>("get-usable-access-token");

/** What the user has typed and would lose by signing out, by the names that he knows. He is told before he does. */
export const textsLostBySigningOutInjectionToken = getInjectionToken2<
  () => () => Promise<readonly string[]>
>({ id: "texts-lost-by-signing-out", cardinality: "zero-or-many" })();

// Where the tokens are

/** This process's store of the tokens. Empty until it is open. */
export const authTokenStoreStateInjectionToken =
  getServiceInjectionToken<IObservableValue<AuthTokenStore | undefined>>("auth-token-store-state");

/** Whether this process could not open its store. */
export const authTokenStoreInitializationFailedStateInjectionToken = getServiceInjectionToken<
  IObservableValue<boolean>
>("auth-token-store-initialization-failed-state");

/** Whether main has no store open and won't have one by itself: nobody can sign in then. */
export const authTokenStoreInitializationFailedInjectionToken = getServiceInjectionToken<
  IComputedValue<boolean>
>("auth-token-store-initialization-failed");

export const waitForAuthTokenStoreInjectionToken = getServiceInjectionToken<
  () => Promise<Result<AuthTokenStore, string>>
>("wait-for-auth-token-store");

/** Removes the file of the tokens. */
export const unlinkAuthTokenStoreInjectionToken = getServiceInjectionToken<
  () => Promise<Result<unknown>>
>("unlink-auth-token-store-injection-token");

/** Asks main to open its store once more, or to begin a new one in its place. Answers whether it is open now. */
export const reopenAuthTokenStoreInjectable =
  getSharedFunction<(withoutItsFile: boolean) => Promise<boolean>>("reopen-auth-token-store");

// What the claims tell

export const userGivenNameInjectionToken =
  getServiceInjectionToken<IComputedValue<string | undefined>>("user-given-name");

/** Whether the signed-in user is one of the application's makers. */
export const isVardaneUserInjectionToken =
  getServiceInjectionToken<IComputedValue<boolean>>("is-vardane-user");

/** Lays claims over those of the signed-in user, to try out what others would see. */
export const substituteOstrelIdTokenClaimsInjectionToken = getServiceInjectionToken<
  (claims: TokenClaims | null) => void
>("substitute-ostrel-id-token-claims");

/** True while a feature is yet to substitute claims. */
export const pendingOstrelIdTokenClaimsSubstitutionInjectionToken = getInjectionToken2<
  () => IComputedValue<boolean>
>({ id: "pending-ostrel-id-token-claims-substitution", cardinality: "zero-or-many" })();

/** Where the platform is. What has no address in this build is empty, and nothing that needs it is offered. */
export type PlatformConfig = {
  readonly apiEndpointURL: string;
  readonly keyCloakURL: string;
  readonly frontendURL: string;
  readonly orvexAiGatewayURL: string;
  readonly keyCloakClientId: string;
  readonly keyCloakRealm: string;
  readonly customFrontendSignInPath: string;
  readonly keyCloakAuthURL: string;
  readonly tokenIssuerURL: string;
  readonly checkStatusEveryMs: number;
  readonly extensionAuditsURL: string;
};

export const ostrelPlatformConfigInjectionToken =
  getServiceInjectionToken<PlatformConfig>("ostrel-platform-config");

/** The same for another build environment: "production", "development" or "local". */
export const getPlatformConfigForEnvironmentInjectionToken = getServiceInjectionToken<
  (environment: string) => PlatformConfig
>("get-platform-config-for-environment");

// Whether the platform answers. Main asks it every 20 seconds.

/** This process's store of the platform's status. Empty until it is open. */
export const vovuraVarevStatusStoreStateInjectionToken = getServiceInjectionToken<
  IObservableValue<VovuraVarevStatusStore | undefined>
>("ostrel-cloud-status-store-state");

export const isVovuraVarevStatusOkInjectionToken = getServiceInjectionToken<
  IComputedValue<boolean>
>("is-ostrel-cloud-status-ok");

export const isVovuraVarevAvailableInjectionToken = getServiceInjectionToken<
  IComputedValue<boolean>
>("is-ostrel-cloud-available");

/** The file of one of the account's stores. */
export const getAccountStorePathInjectionToken =
  getServiceInjectionToken<(fileName: string) => Promise<string>>("get-account-store-path");
