/*
 * Opens the token store in the main process and publishes the outcome in two observable states:
 * the store itself, and whether opening failed. It runs once at the start and again on request, if
 * wanted after deleting the file. The failure state is shared with other processes over a channel,
 * and it also gives a reopening its answer.
 */
import { runInAction } from "mobx";
import {
  authTokenStoreInitializationFailedStateInjectionToken,
  authTokenStoreStateInjectionToken,
  ostrelPlatformConfigInjectionToken,
  reopenAuthTokenStoreInjectable,
  unlinkAuthTokenStoreInjectionToken,
} from "#account/contracts.ts";
import { onLoadOfApplicationInjectionToken } from "#core/application/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getComputedChannelObserverInjectable } from "#core/computed-channels/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { logErrorInjectionToken, logInfoInjectionToken } from "#core/logging/contracts.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { encryptedModelExists } from "#storage/configuration-stores/synced-stores/main/contracts.ts";
import { isEncryptionNotAvailableError } from "#storage/secrets/contracts.ts";
import {
  authTokenStoreInitializationFailedChannel,
  authTokenStorePathInjectable,
  createAuthTokenStoreInjectable,
} from "../store-lifecycle.ts";

/**
 * Opens the store of the tokens, in the clear only where nothing was ever encrypted nor can be. Without a platform there
 * are no tokens, and nobody's keyring is asked.
 */
export const initializeAuthTokenStoreInjectable = make("initialize-auth-token-store", (di) => {
  const create = di.inject(createAuthTokenStoreInjectable);
  const logError = di.inject(logErrorInjectionToken);

  const open = async () => {
    try {
      return await create();
    } catch (error) {
      logError("Could not open the store of the account's tokens", error);
      const path = await di.inject(authTokenStorePathInjectable);

      // Both conditions must hold before going on without encryption. If encryption is unavailable
      // but an encrypted file exists, the user has tokens there, and the error is passed on so
      // that they aren't passed over. Another kind of error, such as a failed read, is passed on
      // without looking for the file.
      if (!isEncryptionNotAvailableError(error) || (await encryptedModelExists(path))) {
        throw error;
      }

      di.inject(logInfoInjectionToken)(
        "auth-token-store encrypted file doesn't exist and encryption not available, disabling encryption",
      );

      // The second failure is logged apart from the first and then thrown, so the caller sees one
      // outcome for both attempts.
      return create(false).catch((secondError) => {
        logError("Could not open the store of the account's tokens in the clear", secondError);
        throw secondError;
      });
    }
  };

  return async () => {
    const state = di.inject(authTokenStoreStateInjectionToken);
    const failedState = di.inject(authTokenStoreInitializationFailedStateInjectionToken);

    // Counts as failed, so that whoever watches the state isn't left waiting for a store that
    // won't come.
    if (!di.inject(ostrelPlatformConfigInjectionToken).frontendURL) {
      runInAction(() => failedState.set(true));

      return;
    }

    try {
      const store = await open();
      // One action for both, so no observer sees the new store beside the old failure.
      runInAction(() => {
        state.set(store);
        failedState.set(false);
      });
    } catch {
      // The error ends here, already logged while opening. Callers learn of it from the state and
      // not from a rejection, and a store opened earlier stays in the box.
      runInAction(() => failedState.set(true));
    }
  };
});

/** Opens it at the start, which doesn't wait for it: a keyring may take seconds to say that it is locked. */
export const initializeAuthTokenStoreRunnableInjectable = getInjectable({
  id: "initialize-auth-token-store-runnable",
  injectionToken: onLoadOfApplicationInjectionToken,
  instantiate: (di) => ({
    run: () =>
      di.inject(withOrphanPromiseForInjectionToken)("initialize-auth-token-store")(
        di.inject(initializeAuthTokenStoreInjectable),
      )(),
  }),
});

export const authTokenStoreInitializationFailedHandler = getComputedChannelObserverInjectable(
  authTokenStoreInitializationFailedChannel,
  (di) => di.inject(authTokenStoreInitializationFailedStateInjectionToken),
);

export const reopenAuthTokenStoreInMainInjectable = implement(
  reopenAuthTokenStoreInjectable,
  (di) => async (withoutItsFile) => {
    if (withoutItsFile) {
      // Unwrapping turns a failed deletion into an exception, so the old file isn't opened again
      // as if it were gone.
      unwrapResult(await di.inject(unlinkAuthTokenStoreInjectionToken)());
    }

    await di.inject(initializeAuthTokenStoreInjectable)();

    // The opening swallows its errors, so success has to be read from the state. After a failed
    // start, a retry that works sets it to false, and the answer is true.
    return !di.inject(authTokenStoreInitializationFailedStateInjectionToken).get();
  },
);
