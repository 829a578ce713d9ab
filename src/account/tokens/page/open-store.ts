import { reaction, runInAction } from "mobx";
import {
  authTokenStoreInitializationFailedStateInjectionToken,
  authTokenStoreStateInjectionToken,
} from "#account/contracts.ts";
import { onLoadOfApplicationInjectionToken } from "#core/application/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { followComputedChannelInjectionToken } from "#core/computed-channels/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import {
  authTokenStoreInitializationFailedChannel,
  createAuthTokenStoreInjectable,
} from "../store-lifecycle.ts";

/** Follows main's store of the tokens. */
export const initializeAuthTokenStoreInjectable = make("initialize-auth-token-store", (di) => {
  const create = di.inject(createAuthTokenStoreInjectable);
  const logError = di.inject(logErrorInjectionToken);
  const state = di.inject(authTokenStoreStateInjectionToken);
  const failedState = di.inject(authTokenStoreInitializationFailedStateInjectionToken);

  return async () => {
    try {
      const store = await create();
      runInAction(() => {
        state.set(store);
        failedState.set(false);
      });
    } catch (error) {
      logError("Could not follow the store of the account's tokens", error);
      runInAction(() => failedState.set(true));
    }
  };
});

/** Asks main as long as there is hope: main says at once when it can't open its store, and when it could after all. */
export const initializeAuthTokenStoreRunnableInjectable = getInjectable({
  id: "initialize-auth-token-store-runnable",
  injectionToken: onLoadOfApplicationInjectionToken,
  instantiate: (di) => ({
    run: () => {
      // Nothing until main has said it: without a platform it has no store, and nobody to answer.
      const hasMainFailed = di.inject(followComputedChannelInjectionToken)({
        channel: authTokenStoreInitializationFailedChannel,
        pendingValue: undefined,
      })();
      const failedState = di.inject(authTokenStoreInitializationFailedStateInjectionToken);
      const initialize = di.inject(withOrphanPromiseForInjectionToken)(
        "initialize-auth-token-store",
      )(di.inject(initializeAuthTokenStoreInjectable));

      reaction(
        () => hasMainFailed.get(),
        (hasFailed) => {
          failedState.set(hasFailed ?? false);

          if (hasFailed === false) {
            initialize();
          }
        },
        { fireImmediately: true },
      );
    },
  }),
});
