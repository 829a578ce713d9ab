import type { IComputedValue } from "mobx";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";

// Who is signed in to the platform, for features of every floor. `account/` knows it.

/** The content of a token: what the platform says in it about its user. */
export type TokenClaims = {
  /** The user's id. */
  readonly sub?: string;
  readonly preferred_username?: string;
  readonly email?: string;
  readonly given_name?: string;
  readonly name?: string;
  /** In seconds since the epoch. */
  readonly exp?: number;
  readonly iat?: number;
  readonly [claim: string]: unknown;
};

export const ostrelIdIsAuthenticatedInjectionToken = getServiceInjectionToken<
  IComputedValue<boolean>
>("ostrel-id-is-authenticated");

/** The id of the signed-in user. Nothing while nobody is signed in. */
export const ostrelIdUserIdInjectionToken =
  getServiceInjectionToken<IComputedValue<string | undefined>>("ostrel-id-user-id");

/** The name by which the platform's users know each other. */
export const ostrelIdPreferredUsernameInjectionToken = getServiceInjectionToken<
  IComputedValue<string | undefined>
>("ostrel-id-preferred-username");

export const ostrelIdDecodedTokenInjectionToken =
  getServiceInjectionToken<IComputedValue<TokenClaims | undefined>>("ostrel-id-decoded-token");

/** Called whenever a user has signed in, and after the start when one still is. */
export const onAuthenticatedInjectionToken = getInjectionToken2<() => MaybePromise<() => unknown>>({
  id: "on-authenticated",
  cardinality: "zero-or-many",
})();

/** A user as the platform tells of them. */
export type PlatformUser = {
  readonly username: string;
  readonly email?: string;
  readonly fullname?: string;
  readonly firstName?: string;
  readonly lastName?: string;
  readonly [field: string]: unknown;
};

/** Asks the platform about the signed-in user. Only windows do. */
export const fetchUserInformationInjectionToken =
  getServiceInjectionToken<() => Promise<Result<PlatformUser>>>("fetch-user-information");
