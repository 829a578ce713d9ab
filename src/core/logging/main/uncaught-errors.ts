import { onReactionError } from "mobx";
import { afterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "../contracts.ts";

/**
 * Logs what nothing else caught in main. It would otherwise end the process, with all its windows and in the
 * middle of what it writes. Until the application has loaded it still does: no window might ever open.
 */
export const logUncaughtErrorsInjectable = getInjectable({
  id: "log-uncaught-errors",
  injectionToken: afterApplicationIsLoadedInjectionToken,
  causesSideEffects: true,
  instantiate: (di) => ({
    run: () => {
      const logError = di.inject(logErrorInjectionToken);

      process.on("uncaughtException", (error) => logError("Uncaught error in main process", error));
      process.on("unhandledRejection", (reason) =>
        logError("Unhandled promise rejection in main process", reason),
      );
      onReactionError((error) =>
        logError("Uncaught error in a MobX reaction in main process", error),
      );
    },
  }),
});
