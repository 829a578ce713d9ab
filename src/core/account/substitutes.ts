/*
 * Registers default test doubles for the account tokens, which together describe a state where
 * nobody is signed in: not authenticated, no id, name or claims, and a failed result when user
 * information is fetched.
 */
import { computed } from "mobx";
import {
  getTestUtilRunnableForOverrides,
  registerDefaultTestDouble,
} from "#core/container/substitutes.ts";
import { result } from "#core/utilities/results/result.ts";
import {
  fetchUserInformationInjectionToken,
  ostrelIdDecodedTokenInjectionToken,
  ostrelIdIsAuthenticatedInjectionToken,
  ostrelIdPreferredUsernameInjectionToken,
  ostrelIdUserIdInjectionToken,
} from "./contracts.ts";

/**
 * Has the shape of an instantiation function, so the registrations below return it uncalled. Each
 * call makes a new computed value.
 */
const nothing = () => computed(() => undefined);

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  defaultOverrides: [
    registerDefaultTestDouble(
      ostrelIdIsAuthenticatedInjectionToken,
      () => () => computed(() => false),
    ),
    registerDefaultTestDouble(ostrelIdUserIdInjectionToken, () => nothing),
    registerDefaultTestDouble(ostrelIdPreferredUsernameInjectionToken, () => nothing),
    registerDefaultTestDouble(ostrelIdDecodedTokenInjectionToken, () => nothing),
    registerDefaultTestDouble(
      fetchUserInformationInjectionToken,
      () => () => async () => result.error(new Error("No username found")),
    ),
  ],
});
