/*
 * Turns each call of a log function into one entry and offers it to the transports registered at
 * that moment. A transport that is still a promise gets the entry once it is ready, and a failing
 * one disturbs neither the caller nor the other transports. The same functions can be injected
 * together as a logger, or singly by the token of their level.
 */
import { getInjectable, getInjectable2 } from "#core/container/injectable.ts";
import { isPromise } from "#core/utilities/promises/promises.ts";
import {
  type Log,
  type LogEntry,
  type LogLevel,
  type LogTransport,
  logDebugInjectionToken,
  logErrorInjectionToken,
  loggerInjectionToken,
  loggerTransportInjectionToken,
  logInfoInjectionToken,
  logLevels,
  logSillyInjectionToken,
  logWarningInjectionToken,
} from "./contracts.ts";

const writeTo = (transport: LogTransport, entry: LogEntry) => {
  // A higher index means a finer level: for a transport of "info" (2), an entry of "debug" (3) is
  // dropped and one of "warn" (1) passes.
  if (logLevels.indexOf(entry.level) > logLevels.indexOf(transport.level)) {
    return;
  }

  try {
    transport.log(entry);
  } catch (error) {
    // Whoever logs is often dealing with a failure already.
    console.error(error);
  }
};

export const loggerInjectable = getInjectable2({
  id: "logger",
  injectionToken: loggerInjectionToken,
  consumptions: [loggerTransportInjectionToken],
  instantiate: (di) => () => {
    // Asked for at every entry: transports come and go with features.
    const getTransports = di.injectMany(loggerTransportInjectionToken);

    const logAt =
      (level: LogLevel): Log =>
      (message, ...data) => {
        // Made before the loop, so a transport that becomes ready late still gets the time of the
        // call.
        const entry = { level, message, data, time: Date.now() };

        for (const transport of getTransports()) {
          if (isPromise(transport)) {
            // As `writeTo` catches what a transport throws, this catch is for a promise of a
            // transport that rejects.
            transport.then((ready) => writeTo(ready, entry)).catch(console.error);
          } else {
            writeTo(transport, entry);
          }
        }
      };

    return {
      error: logAt("error"),
      warn: logAt("warn"),
      info: logAt("info"),
      debug: logAt("debug"),
      silly: logAt("silly"),
    };
  },
});

const getLogInjectable = (level: LogLevel, injectionToken: typeof logErrorInjectionToken) =>
  getInjectable({
    id: injectionToken.id,
    injectionToken,
    instantiate: (di) => di.inject(loggerInjectionToken)[level],
  });

export const logErrorInjectable = getLogInjectable("error", logErrorInjectionToken);
export const logWarningInjectable = getLogInjectable("warn", logWarningInjectionToken);
export const logInfoInjectable = getLogInjectable("info", logInfoInjectionToken);
export const logDebugInjectable = getLogInjectable("debug", logDebugInjectionToken);
export const logSillyInjectable = getLogInjectable("silly", logSillyInjectionToken);
