import { once } from "es-toolkit";
import { observable, runInAction } from "mobx";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { secretStorageKeyInjectionToken } from "#storage/secrets/contracts.ts";
import { guardAzureSignInsInjectable } from "./browser-answer.ts";
import { forgetAzureTokensInjectionToken } from "./contracts.ts";

const storageKey = "azure-tokens";

export const azureTokensAreSecretInjectable = getInjectable({
  id: "azure-tokens-are-secret",
  injectionToken: secretStorageKeyInjectionToken,
  instantiate: () => [storageKey],
});

/** The tokens of each sign-in, as the library of Azure writes them, by the id of its record. */
export const keptAzureTokensInjectable = make("kept-azure-tokens", (di) =>
  di
    .inject(getPersistedInjectionToken)(
      [storageKey, "sign-ins"],
      observable.map<string, string>([], { deep: false }),
    )
    .promise(),
);

/** The same for sign-ins under way, of which nothing is to stay if they fail. */
export const azureTokensUnderWayInjectable = make(
  "azure-tokens-under-way",
  () => new Map<string, string>(),
);

export const forgetAzureTokensInjectable = provide(
  forgetAzureTokensInjectionToken,
  (di) => async (authRecordId) => {
    const kept = await di.inject(keptAzureTokensInjectable);
    runInAction(() => kept.delete(authRecordId));
  },
);

type CacheAccess = {
  readonly cacheHasChanged: boolean;
  readonly tokenCache: {
    readonly serialize: () => string;
    readonly deserialize: (text: string) => void;
  };
};

type PluginContext = {
  readonly cachePluginControl: {
    readonly setPersistence: (getPlugin: (options: { readonly name: string }) => unknown) => void;
  };
};

/**
 * Loads the library of Azure. By itself, it forgets all tokens at every restart, and lets other users of this computer
 * end a sign-in.
 */
export const loadAzureIdentityInjectable = make("load-azure-identity", (di) =>
  once(async () => {
    const identity = await import("@azure/identity");
    await di.inject(guardAzureSignInsInjectable)();
    const kept = await di.inject(keptAzureTokensInjectable);
    const underWay = di.inject(azureTokensUnderWayInjectable);
    const getTokensOf = (name: string): Map<string, string> =>
      underWay.has(name) ? underWay : kept;

    identity.useIdentityPlugin((context) =>
      (context as PluginContext).cachePluginControl.setPersistence(async ({ name }) => ({
        beforeCacheAccess: async ({ tokenCache }: CacheAccess) =>
          tokenCache.deserialize(getTokensOf(name).get(name) || "{}"),
        afterCacheAccess: async ({ cacheHasChanged, tokenCache }: CacheAccess) => {
          const tokens = getTokensOf(name);

          // What was forgotten in the meantime stays so.
          if (cacheHasChanged && tokens.has(name)) {
            runInAction(() => tokens.set(name, tokenCache.serialize()));
          }
        },
      })),
    );

    return identity;
  }),
);
