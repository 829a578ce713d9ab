import { getFeature } from "#core/container/features/feature.ts";
import { prefixedLoggerInjectable } from "./contracts.ts";
import {
  withErrorLoggingForInjectable,
  withErrorLoggingUnlessInjectable,
} from "./error-logging.ts";
import {
  logDebugInjectable,
  logErrorInjectable,
  loggerInjectable,
  logInfoInjectable,
  logSillyInjectable,
  logWarningInjectable,
} from "./logger.ts";

/** Log functions for both processes. What they write goes where `main/` and `window/` take it. */
export const loggerFeature = getFeature({
  id: "logger",
  register: (di) =>
    di.register(
      loggerInjectable,
      logErrorInjectable,
      logWarningInjectable,
      logInfoInjectable,
      logDebugInjectable,
      logSillyInjectable,
      prefixedLoggerInjectable,
      withErrorLoggingForInjectable,
      withErrorLoggingUnlessInjectable,
    ),
});
