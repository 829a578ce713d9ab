/*
 * Turns the claims in the token of the signed-in user into observable answers about extensions.
 * The token is reduced to a policy, and the answers are computed from that policy, so they follow
 * a new token by themselves. The rules are kept in plain functions elsewhere; here they are only
 * made reactive and cached. Since a policy without a token looks like one without rules, `settled`
 * tells when the answers count.
 */
import { comparer, computed, type IComputedValue } from "mobx";
import {
  authTokenStoreInitializationFailedInjectionToken,
  authTokenStoreStateInjectionToken,
  getNewRefreshTokenInjectionToken,
  isVardaneUserInjectionToken,
  pendingOstrelIdTokenClaimsSubstitutionInjectionToken,
} from "#account/contracts.ts";
import { ostrelIdDecodedTokenInjectionToken } from "#core/account/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { installedExtensionsAreLoadedInjectionToken } from "#extensions/runtime/contracts.ts";
import { extensionGovernanceInjectionToken } from "../contracts.ts";
import { namesEveryExtension } from "../name-patterns.ts";
import { extensionGovernanceClaimsOf, isBlacklistedOf, permissionOf, pushedOf } from "../policy.ts";

/**
 * The functions build new objects and arrays on each run. Comparing by content keeps observers
 * quiet when a renewed token says the same as the last.
 */
const computedStructurally = <Value>(compute: () => Value): IComputedValue<Value> =>
  computed(compute, { equals: comparer.structural });

export const extensionGovernanceInjectable = provide(extensionGovernanceInjectionToken, (di) => {
  const token = di.inject(ostrelIdDecodedTokenInjectionToken);
  const isVardaneUser = di.inject(isVardaneUserInjectionToken);
  const storeState = di.inject(authTokenStoreStateInjectionToken);
  const storeHasFailed = di.inject(authTokenStoreInitializationFailedInjectionToken);
  const computedInjectMany = di.inject(computedInjectManyInjectionToken);
  const areLoaded = computedInjectMany(installedExtensionsAreLoadedInjectionToken);
  const arePending = computedInjectMany(pendingOstrelIdTokenClaimsSubstitutionInjectionToken);
  // Without a token the defaults apply, under which every extension is allowed.
  const policy = computedStructurally(() => extensionGovernanceClaimsOf(token.get()));

  /** Lists ask for the same extensions many times while they are drawn. */
  const getAnswers = <Answer>(
    answer: (
      policy: ReturnType<typeof extensionGovernanceClaimsOf>,
      name: string,
      version?: string,
    ) => Answer,
  ) => {
    const answers = new Map<string, IComputedValue<Answer>>();

    return (name: string, version?: string): IComputedValue<Answer> =>
      getOrInsertWith(answers, version === undefined ? name : `${name}@${version}`, () =>
        computedStructurally(() => answer(policy.get(), name, version)),
      );
  };

  // To be settled, the token store must have a state or have failed, as waiting on after a failure
  // would never end. For a Vardane user the installed extensions must also be loaded and no
  // substitution of claims be pending. Where nothing is registered for these two, they hold
  // nothing up.
  return {
    settled: computed(
      () =>
        (storeState.get() !== undefined || storeHasFailed.get()) &&
        (!isVardaneUser.get() ||
          (areLoaded.get().every((isLoaded) => isLoaded.get()) &&
            !arePending.get().some((isPending) => isPending.get()))),
    ),
    permissionFor: getAnswers(permissionOf),
    isBlacklisted: getAnswers(isBlacklistedOf),
    marketplaceKeywords: computedStructurally(() => policy.get().keywords),
    pushed: computedStructurally(() => pushedOf(policy.get())),
    localExtensionsAllowed: computed(() => policy.get().localAllowed),
    publishingAllowed: computed(() => policy.get().publishAllowed),
    honoursUngovernedFlag: computed(() => isVardaneUser.get()),
    issuedAt: computed(
      () => {
        // `iat` counts seconds and `Date` milliseconds, so 60 becomes 60,000. Each run makes a new
        // `Date`, which is why the times are compared and not the objects.
        const issuedAt = token.get()?.iat;

        return typeof issuedAt === "number" ? new Date(issuedAt * 1_000) : undefined;
      },
      { equals: (one, other) => one?.getTime() === other?.getTime() },
    ),
    // Without a token there is nothing to renew, and the call ends quietly. A failed renewal
    // rejects for the caller.
    refresh: async () => {
      if (token.get()) {
        await di.inject(getNewRefreshTokenInjectionToken)();
      }
    },
  };
});

/** Whether the organisation asks for what Ostrel doesn't do. */
export const pushesEveryExtensionInjectable = make("pushes-every-extension", (di) => {
  // Asks the claims themselves, since the summary in `pushed` has already dropped the pattern for
  // every extension.
  const token = di.inject(ostrelIdDecodedTokenInjectionToken);

  return computed(() =>
    extensionGovernanceClaimsOf(token.get()).pushed.includes(namesEveryExtension),
  );
});
