import { getInjectable2 } from "#core/container/injectable.ts";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Decorator } from "#core/utilities/functions/decorators.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";

/** From the most severe to the finest. */
export const logLevels = ["error", "warn", "info", "debug", "silly"] as const;

export type LogLevel = (typeof logLevels)[number];

/**
 * Logs a message that begins with its area, and whatever helps to understand it:
 *
 *     logError("[PROTOCOL ROUTER]: Could not open the link", error, { clusterId });
 *
 * Never log what could be a secret: users hand their logs to others.
 */
export type Log = (message: string, ...data: readonly unknown[]) => void;

export type Logger = Readonly<Record<LogLevel, Log>>;

const getLogInjectionToken = (id: string) => getServiceInjectionToken<Log>(id);

export const logErrorInjectionToken = getLogInjectionToken("log-error");
export const logWarningInjectionToken = getLogInjectionToken("log-warning");
export const logInfoInjectionToken = getLogInjectionToken("log-info");
export const logDebugInjectionToken = getLogInjectionToken("log-debug");
export const logSillyInjectionToken = getLogInjectionToken("log-silly");

export const loggerInjectionToken = getServiceInjectionToken<Logger>("logger");

/** A logger for one area: with the prefix "NODE-SHELL", its messages begin with "[NODE-SHELL]: ". */
export const prefixedLoggerInjectable = getInjectable2({
  id: "prefixed-logger",
  consumptions: [loggerInjectionToken],
  instantiate: (di) => {
    const logger = di.inject(loggerInjectionToken)();

    return (prefix: string): Logger => {
      const withPrefix =
        (log: Log): Log =>
        (message, ...data) =>
          log(`[${prefix}]: ${message}`, ...data);

      return {
        error: withPrefix(logger.error),
        warn: withPrefix(logger.warn),
        info: withPrefix(logger.info),
        debug: withPrefix(logger.debug),
        silly: withPrefix(logger.silly),
      };
    };
  },
});

/**
 * Logs the failures of a function, which its callers still get:
 *
 *     const withErrorLoggingFor = di.inject(withErrorLoggingForInjectionToken)();
 *     const check = withErrorLoggingFor(() => "[TRAY]: Checking for updates failed.")(checkForUpdates);
 *
 * The function that gives the message is given the arguments of the failed call.
 */
export const withErrorLoggingForInjectionToken =
  getServiceInjectionToken<
    <Known extends readonly unknown[]>(getMessage: (...args: Known) => string) => Decorator<Known>
  >("with-error-logging-for");

/** Logs the failures of a function that are not of the class that its callers expect. */
export const withErrorLoggingUnlessInjectionToken = getServiceInjectionToken<
  (errorClass: abstract new (...args: never) => unknown) => Decorator
>("with-error-logging-unless");

export type LogEntry = {
  readonly level: LogLevel;
  readonly message: string;
  /** What the caller gave after the message. */
  readonly data: readonly unknown[];
  /** In milliseconds since the epoch. */
  readonly time: number;
};

/** Takes log entries somewhere. It must not hold up whoever logs. */
export type LogTransport = {
  /** It is given the entries of this level and of the more severe ones. */
  readonly level: LogLevel;
  readonly log: (entry: LogEntry) => void;
};

/** Where the entries of this process go. Features of the process contribute them. */
export const loggerTransportInjectionToken = getInjectionToken2<() => MaybePromise<LogTransport>>({
  id: "logger-transport",
  cardinality: "zero-or-many",
})();
