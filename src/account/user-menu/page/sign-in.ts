import { noop } from "es-toolkit";
import { observable, runInAction } from "mobx";
import {
  authTokenStoreInitializationFailedInjectionToken,
  authTokenStoreStateInjectionToken,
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
import { waitUntilDefined } from "#core/utilities/reactive/wait-until-defined.ts";
import { confirmInjectionToken } from "#ui/components/modals/confirm-dialog-state.ts";
import { warnOfLostTextsInjectable } from "./lost-texts.ts";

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

/**
 * Lets main try once more to read what it couldn't at the start, and removes that if the user wants to begin
 * anew. Answers whether there is still somebody to sign in.
 */
export const recoverTokensInjectable = make("recover-tokens", (di) => {
  const hasFailed = di.inject(authTokenStoreInitializationFailedInjectionToken);
  const storeState = di.inject(authTokenStoreStateInjectionToken);
  const reopen = di.inject(reopenAuthTokenStoreInjectable);
  const confirm = di.inject(confirmInjectionToken);

  return async (): Promise<boolean> => {
    if (!hasFailed.get()) {
      return true;
    }

    // The keyring may have been unlocked since.
    if (await reopen(false)) {
      return !(await waitUntilDefined(storeState)).authenticated;
    }

    const isConfirmed = await confirm({
      message:
        "Your last sign-in can't be read: the system's keyring is locked, or it is another one. Unlock it and try again, or sign in anew.",
      labelOk: "Sign in anew",
    });

    return isConfirmed && reopen(true);
  };
});

/** Another account would close what the one before has open. Only the browser will tell which one it is. */
export const mayChangeAccountInjectable = make(
  "may-change-account",
  (di) => async (): Promise<boolean> => {
    const warning = await di.inject(warnOfLostTextsInjectable)();

    return (
      !warning ||
      di.inject(confirmInjectionToken)({
        ...warning,
        message: `${warning.message} It is lost if you sign in with another account.`,
        labelOk: "Sign in",
      })
    );
  },
);

export const signInInjectable = make("sign-in", (di) => {
  const recoverTokens = di.inject(recoverTokensInjectable);
  const mayChangeAccount = di.inject(mayChangeAccountInjectable);
  const request = di.inject(requestFromChannelInjectionToken);
  const pending = di.inject(pendingSignInsInjectable);
  const showError = di.inject(showErrorNotificationInjectionToken);
  /** What was true of the attempt before would cover the address of this one. */
  let closeReason: () => void = noop;
  const count = (change: number) => runInAction(() => pending.set(pending.get() + change));

  const tellReason = (error: unknown) => {
    if (!isAbortError(error)) {
      closeReason = showError(`You are not signed in. ${formatUnknownError(error)}`);
    }
  };

  return async (): Promise<void> => {
    closeReason();

    try {
      if (!(await recoverTokens()) || !(await mayChangeAccount())) {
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
