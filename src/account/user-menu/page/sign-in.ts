import { observable, runInAction } from "mobx";
import {
  authTokenStoreInitializationFailedInjectionToken,
  reopenAuthTokenStoreInjectable,
} from "#account/contracts.ts";
import {
  cancelAuthenticationChannel,
  setAuthorizationUrlChannel,
  startAuthenticationChannel,
} from "#account/sign-in/contracts.ts";
import { make } from "#core/container/injectable.ts";
import {
  getMessageChannelListenerInjectable,
  requestFromChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { isAbortError } from "#core/utilities/errors/errors.ts";
import { confirmInjectionToken } from "#ui/components/modals/confirm-dialog-state.ts";

/** How often this window waits for the user to sign in: a new attempt ends the one before. */
export const pendingSignInsInjectable = make("pending-sign-ins", () => observable.box(0));

/** The address of the latest sign-in, for who has to open it by hand. */
export const authorizationUrlInjectable = make("authorization-url", () =>
  observable.box<string | undefined>(undefined),
);

export const authorizationUrlListenerInjectable = getMessageChannelListenerInjectable({
  id: "show-authorization-url",
  channel: setAuthorizationUrlChannel,
  getHandler: (di) => (url) => runInAction(() => di.inject(authorizationUrlInjectable).set(url)),
});

/** Answers whether tokens can be kept. What can't be read is only removed if the user wants that. */
export const ensureTokenStoreInjectable = make("ensure-token-store", (di) => {
  const hasFailed = di.inject(authTokenStoreInitializationFailedInjectionToken);
  const reopen = di.inject(reopenAuthTokenStoreInjectable);
  const confirm = di.inject(confirmInjectionToken);

  return async (): Promise<boolean> =>
    !hasFailed.get() ||
    // The keyring may have been unlocked since.
    (await reopen(false)) ||
    ((await confirm({
      message:
        "Your last sign-in can't be read: the system's keyring is locked, or it is another one. Unlock it and try again, or sign in anew.",
      labelOk: "Sign in anew",
    })) &&
      reopen(true));
});

export const signInInjectable = make("sign-in", (di) => {
  const ensureTokenStore = di.inject(ensureTokenStoreInjectable);
  const request = di.inject(requestFromChannelInjectionToken);
  const pending = di.inject(pendingSignInsInjectable);
  const showError = di.inject(showErrorNotificationInjectionToken);
  const count = (change: number) => runInAction(() => pending.set(pending.get() + change));

  const tellReason = (error: unknown) => {
    if (!isAbortError(error)) {
      showError(`You are not signed in. ${formatUnknownError(error)}`);
    }
  };

  return async (): Promise<void> => {
    try {
      if (!(await ensureTokenStore())) {
        return;
      }

      count(1);
      const outcome = await request(startAuthenticationChannel).finally(() => count(-1));

      if (!outcome.isOk) {
        tellReason(outcome.error);
      }
    } catch (error) {
      tellReason(error);
    }
  };
});

export const cancelSignInInjectable = make(
  "cancel-sign-in",
  (di) => () => di.inject(requestFromChannelInjectionToken)(cancelAuthenticationChannel),
);
