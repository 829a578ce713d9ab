/*
 * Takes the application from the wish to quit to the end of its process. A request to quit asks
 * the shell, and once the shell has ended, the quit steps run, among them the telling of the
 * listeners collected here. The exit code is only returned: the caller passes it to the exit
 * function. A forced exit skips all of these steps and ends the process with code 1.
 */
import {
  closeApplicationInjectionToken,
  onQuitOfBackEndInjectionToken,
} from "#core/application/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { logErrorInjectionToken, logInfoInjectionToken } from "#core/logging/contracts.ts";
import { runManyInjectionToken } from "#core/run-many/contracts.ts";
import { waitAtMost } from "#core/utilities/promises/wait-at-most.ts";
import { requestQuitOfAppInjectionToken } from "../contracts.ts";
import {
  forceAppExitInjectable,
  onWillQuitInjectable,
  requestQuitOfAppInjectable,
} from "./contracts.ts";
import { implement, implementForWindows } from "./implement.ts";

export const exitProcessInjectable = getInjectable({
  id: "exit-process",
  causesSideEffects: true,
  instantiate:
    () =>
    (code: number): void =>
      process.exit(code),
});

/** Whatever hangs, the user's quitting ends the process. */
const longestEnd = 20_000;

/** Closes the application once the shell has ended, and gives the exit code that it deserves. */
export const closeWithShellInjectable = make(
  "close-with-shell",
  (di) => async (ended: Promise<void>) => {
    const logError = di.inject(logErrorInjectionToken);

    // Both outcomes become a number, so the closing below also runs after the shell has failed.
    const code = await ended.then(
      () => {
        di.inject(logInfoInjectionToken)("[DESKTOP-SHELL]: All windows have closed, as was wanted");

        return 0;
      },
      (error: unknown) => {
        logError("[DESKTOP-SHELL]: The browser that draws the windows has failed", error);

        return 1;
      },
    );

    const tellFailure = (error: unknown) => logError("[DESKTOP-SHELL]: Closing failed", error);
    // The last catch covers the fallback too: a failure in either stage is logged and can't alter
    // the exit code.
    const closing = di
      .inject(runManyInjectionToken)(onQuitOfBackEndInjectionToken)()
      .catch((error: unknown) => {
        tellFailure(error);

        // The first failure ends the run. What is being written must still be waited for.
        return di.inject(closeApplicationInjectionToken)();
      })
      .catch(tellFailure);
    // A step that hangs holds the exit code back for no longer than this limit.
    await waitAtMost(longestEnd, closing);

    return code;
  },
);

export const requestQuitOfApp = implement(requestQuitOfAppInjectable, (di) => {
  // Shared by the calls, so a second request made while the first is undecided joins it and
  // doesn't ask the shell again.
  let quitting: Promise<boolean> | undefined;

  return async () => {
    di.inject(logInfoInjectionToken)("[DESKTOP-SHELL]: Asked to quit");
    quitting ??= di.inject(desktopInjectionToken).quitForUser();

    // On false the application stays, and forgetting the promise lets the next request ask anew.
    // After true it is kept, so further requests start nothing.
    if (!(await quitting)) {
      quitting = undefined;
    }
  };
});

/**
 * Being a set, it calls a listener that was added twice just once, and one removal is enough to
 * drop it.
 */
export const quittingListenersInjectable = make("quitting-listeners", () => new Set<() => void>());

export const onWillQuit = implement(onWillQuitInjectable, (di) => (listener) => {
  const listeners = di.inject(quittingListenersInjectable);
  listeners.add(listener);

  return () => listeners.delete(listener);
});

export const tellOfQuittingInjectable = getInjectable({
  id: "tell-of-quitting",
  injectionToken: onQuitOfBackEndInjectionToken,
  // Listeners run in the order in which they were added. One that throws ends the loop and makes
  // this quit step fail.
  instantiate: (di) => ({
    run: () => {
      for (const listener of di.inject(quittingListenersInjectable)) {
        listener();
      }
    },
  }),
});

export const forceAppExit = implement(
  forceAppExitInjectable,
  (di) => () => di.inject(exitProcessInjectable)(1),
);

export const requestQuitOfAppForWindows = implementForWindows(
  requestQuitOfAppInjectionToken,
  (di) => () => di.inject(requestQuitOfAppInjectable)(),
);
