import { onReactionError } from "mobx";
import {
  afterApplicationIsLoadedInjectionToken,
  beforeElectronIsReadyInjectionToken,
} from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { noop } from "#core/utilities/values/defined.ts";

const messages = {
  uncaughtException: "Uncaught error in main process",
  unhandledRejection: "Unhandled promise rejection in main process",
};

/** Logs what nothing else caught in main. */
export const logUncaughtErrorsInjectable = getInjectable({
  id: "log-uncaught-errors",
  injectionToken: beforeElectronIsReadyInjectionToken,
  causesSideEffects: true,
  instantiate: (di) => ({
    run: () => {
      const logError = di.inject(logErrorInjectionToken);

      process.on("uncaughtExceptionMonitor", (error, origin) => logError(messages[origin], error));
      onReactionError((error) =>
        logError("Uncaught error in a MobX reaction in main process", error),
      );
    },
  }),
});

/**
 * Keeps the process alive after an error that nothing caught. It would end with all its windows, in the middle of what
 * it writes. Until the application has loaded, whoever starts it sees to that: no window might ever open.
 */
export const outliveUncaughtErrorsInjectable = getInjectable({
  id: "outlive-uncaught-errors",
  injectionToken: afterApplicationIsLoadedInjectionToken,
  causesSideEffects: true,
  instantiate: () => ({
    run: () => {
      process.on("uncaughtException", noop);
    },
  }),
});
