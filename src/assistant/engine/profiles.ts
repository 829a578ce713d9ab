/*
 * Gathers the profiles of all registered AI providers into one computed list, sorted by the
 * priority of their provider, and looks up single profiles in it by id. Both are computed values,
 * so they follow when providers or their profiles change. It also supplies the fetch function that
 * AI requests go through.
 */
import { computed } from "mobx";
import {
  aiFetchForInjectionToken,
  aiProfileInjectionToken,
  aiProfileProviderInjectionToken,
  aiProfilesInjectionToken,
  aiProviderInjectionToken,
} from "#core/ai-engine/contracts.ts";
import { getInjectable, getKeyedSingletonLifecycle, provide } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { legacyFetchInjectable } from "#core/fetch/contracts.ts";

export const aiProfilesInjectable = provide(aiProfilesInjectionToken, (di) => {
  const injectMany = di.inject(computedInjectManyInjectionToken);
  const providers = injectMany(aiProviderInjectionToken);
  const profiles = injectMany(aiProfileProviderInjectionToken);

  return computed(() => {
    const priorities = new Map(providers.get().map(({ kind, priority }) => [kind, priority]));
    const priorityOf = (kind: string) => priorities.get(kind) ?? 0;

    // Higher priorities come first: with 10 and 5, the comparison gives 5 - 10 = -5, which puts
    // the 10 in front. A kind without a provider counts as 0, and profiles of equal priority keep
    // their order.
    return profiles
      .get()
      .flatMap((ofProvider) => ofProvider.get())
      .toSorted((one, other) => priorityOf(other.aiProviderKind) - priorityOf(one.aiProviderKind));
  });
});

export const aiProfileInjectable = getInjectable({
  id: "ai-profile",
  injectionToken: aiProfileInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // There is one computed value for each profile id. It gives undefined while no profile has that
  // id, and the profile as soon as one does.
  instantiate: (di, profileId) => {
    const profiles = di.inject(aiProfilesInjectionToken);

    return computed(() => profiles.get().find(({ id }) => id === profileId));
  },
});

/** Main makes all requests, so proxies and certificates are those of the user's settings. */
export const aiFetchForInjectable = provide(aiFetchForInjectionToken, (di) => {
  const fetch = di.inject(legacyFetchInjectable);

  // The address may be a URL object, so it is turned into a string first.
  return () => (address, init) => fetch(String(address), init);
});
