import { onClosingOfApplicationInjectionToken } from "#core/application/contracts.ts";
import { getInjectable, getInjectable2, make } from "#core/container/injectable.ts";
import { logErrorInjectionToken, logWarningInjectionToken } from "#core/logging/contracts.ts";
import { runManyDecoratorInjectionToken } from "#core/run-many/contracts.ts";
import { waitAtMost } from "#core/utilities/promises/wait-at-most.ts";
import { isPromiseSettledRejected } from "#core/utilities/values/guards.ts";
import { disposerStateInjectable, type WorkItem } from "./disposer-state.ts";

const longestWait = 5_000;

/** Does all work at once, and fails only when nothing is left to wait for. Begins when it is first injected. */
export const closingRunInjectable = make("closing-run", async (di) => {
  const logWarning = di.inject(logWarningInjectionToken);
  const logError = di.inject(logErrorInjectionToken);
  const dispose = async ({ workId, disposer }: WorkItem) => {
    try {
      const work = Promise.try(disposer);

      if (await waitAtMost(longestWait, work)) {
        await work;
      } else {
        logWarning(
          `Tried to do graceful close of application, but "${workId}" took too long, and close was done despite that.`,
        );
      }
    } catch (error) {
      logError(`[GRACEFUL-CLOSE]: "${workId}" failed`, error);
      throw error;
    }
  };

  // Disposers may add work. That is not for this run, which would never end.
  const items = Array.from(di.inject(disposerStateInjectable).values());
  const outcomes = await Promise.allSettled(items.map(dispose));
  const failure = outcomes.find(isPromiseSettledRejected);

  if (failure) {
    throw failure.reason;
  }
});

export const disposeOnCloseOfApplicationInjectable = getInjectable({
  id: "dispose-on-close-of-application",
  injectionToken: onClosingOfApplicationInjectionToken,
  instantiate: (di) => ({ run: () => di.inject(closingRunInjectable) }),
});

/**
 * The runnables of a moment count as done when the first one fails. Files that are being written then
 * still need the process.
 */
export const waitForDisposersInjectable = getInjectable2({
  id: "wait-for-disposers",
  injectionToken: runManyDecoratorInjectionToken,
  instantiate: (di) => {
    const getClosingRun = di.inject(closingRunInjectable);

    return (token) => (run) =>
      token === onClosingOfApplicationInjectionToken
        ? async (parameter) => {
            try {
              await run(parameter);
            } finally {
              await Promise.allSettled([getClosingRun()]);
            }
          }
        : run;
  },
});
