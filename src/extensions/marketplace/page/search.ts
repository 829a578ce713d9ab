import { computed, observable, runInAction } from "mobx";
import {
  getInjectable,
  getKeyedSingletonLifecycle,
  make,
  provide,
} from "#core/container/injectable.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { extensionGovernanceInjectionToken } from "#extensions/governance/contracts.ts";
import {
  fetchRegistryDocumentInjectable,
  type Listing,
  searchListingsInjectable,
} from "#extensions/registry/contracts.ts";
import { publicExtensionsInjectionToken } from "../contracts.ts";
import { publicExtensionUpdatesInjectable } from "./updates.ts";

/** The extensions that the registry lists. It is asked once somebody looks, and whenever he comes back. */
export const publicExtensionSearchInjectable = make("public-extension-search", (di) => {
  const { marketplaceKeywords } = di.inject(extensionGovernanceInjectionToken);
  const search = di.inject(searchListingsInjectable);
  const { value, pending, invalidate } = asyncComputed<
    Result<readonly Listing[], string> | undefined
  >({
    getValueFromObservedPromise: () => search({ keywords: marketplaceKeywords.get() }),
    betweenUpdates: "show-latest-value",
  });

  return {
    /** Nothing until the registry has answered. */
    value,
    pending,
    refresh: invalidate,
  };
});

export const publicExtensionSearchTextInjectable = make("public-extension-search-text", () => {
  const text = observable.box("");

  return {
    text,
    set: (typed: string): void => runInAction(() => text.set(typed)),
    clear: (): void => runInAction(() => text.set("")),
  };
});

export const publicExtensionsInjectable = provide(publicExtensionsInjectionToken, (di) => {
  const { value } = di.inject(publicExtensionSearchInjectable);

  return computed(() => {
    const found = value.get();

    return found?.isOk ? found.value : [];
  });
});

/** Looks an extension up that the marketplace doesn't show. Nothing for one that the registry doesn't list. */
export const unlistedPublicExtensionInjectable = getInjectable({
  id: "unlisted-public-extension",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, name: string) =>
    asyncComputed({
      getValueFromObservedPromise: async () =>
        result.map(await di.inject(searchListingsInjectable)({ name }), (listings) =>
          listings.find((listing) => listing.name === name),
        ),
    }),
});

/** The registry's facts of all versions of a package, as of when its details were last opened. */
export const packageInRegistryInjectable = getInjectable({
  id: "package-in-registry",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, name: string) =>
    asyncComputed({
      getValueFromObservedPromise: async () => {
        const found = await di.inject(fetchRegistryDocumentInjectable)(name);

        // What the details show is offered as an update, too.
        if (found.isOk) {
          await di.inject(publicExtensionUpdatesInjectable).learn(found.value);
        }

        return found;
      },
      betweenUpdates: "show-latest-value",
    }),
});
