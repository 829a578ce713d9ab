/*
 * Opens the token store and turns its two possible ends, a store that has appeared or an opening
 * that has failed, into one result that can be awaited. The path comes first, since both creating
 * the store and removing its file rest on it. Failure is followed over a computed channel, so a
 * process that didn't open the store itself can still stop waiting for it.
 */
import { observable } from "mobx";
import {
  authTokenStoreInitializationFailedInjectionToken,
  authTokenStoreInitializationFailedStateInjectionToken,
  authTokenStoreStateInjectionToken,
  getAccountStorePathInjectionToken,
  unlinkAuthTokenStoreInjectionToken,
  waitForAuthTokenStoreInjectionToken,
} from "#account/contracts.ts";
import { followComputedChannelInjectionToken } from "#core/computed-channels/contracts.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { getComputedChannel } from "#core/messaging/contracts.ts";
import { waitUntilDefined } from "#core/utilities/reactive/wait-until-defined.ts";
import { result } from "#core/utilities/results/result.ts";
import { initializeElectronSyncStoreInjectionToken } from "#storage/configuration-stores/synced-stores/contracts.ts";
import { removeFileIfExistsInjectionToken } from "#storage/file-system/contracts.ts";
import { initializeAuthTokenStore } from "./auth-token-store.ts";

export const authTokenStorePathInjectable = make("auth-token-store-path", (di) =>
  di.inject(getAccountStorePathInjectionToken)("auth-token-store.json"),
);

export const createAuthTokenStoreInjectable = getInjectable({
  id: "create-auth-token-store",
  causesSideEffects: true,
  // The key is left out when no preference is given, so an explicit undefined can't stand in for
  // one. A preference of false is still passed on, as the check is against undefined.
  instantiate: (di) => async (preferEncryption?: boolean) =>
    initializeAuthTokenStore(di.inject(initializeElectronSyncStoreInjectionToken), {
      storePath: await di.inject(authTokenStorePathInjectable),
      ...(preferEncryption !== undefined && { preferEncryption }),
    }),
});

export const failedStateInjectable = provide(
  authTokenStoreInitializationFailedStateInjectionToken,
  () => observable.box(false),
);

/** Whether main could not open its store, for all processes. */
export const authTokenStoreInitializationFailedChannel = getComputedChannel<boolean>(
  "auth-token-store-initialization-failed-channel",
);

/**
 * Until the channel has answered, the opening counts as not failed, so those who wait go on
 * waiting.
 */
export const failedInjectable = provide(authTokenStoreInitializationFailedInjectionToken, (di) =>
  di.inject(followComputedChannelInjectionToken)({
    channel: authTokenStoreInitializationFailedChannel,
    pendingValue: false,
  })(),
);

export const waitForAuthTokenStoreInjectable = provide(
  waitForAuthTokenStoreInjectionToken,
  (di) => async () => {
    const state = di.inject(authTokenStoreStateInjectionToken);
    const hasFailed = di.inject(authTokenStoreInitializationFailedInjectionToken);
    // A store wins over the flag, which is read only while there is none. A flag of false becomes
    // undefined and keeps the wait going. A flag of true ends it with true, which can't be
    // mistaken for a store below.
    const store = await waitUntilDefined(() => state.get() ?? (hasFailed.get() || undefined));

    return store === true
      ? result.error("auth token store initialization failed")
      : result.ok(store);
  },
);

export const unlinkAuthTokenStoreInjectable = provide(
  unlinkAuthTokenStoreInjectionToken,
  (di) => async () =>
    di.inject(removeFileIfExistsInjectionToken)(await di.inject(authTokenStorePathInjectable)),
);
