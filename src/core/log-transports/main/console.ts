import { getInjectable } from "#core/container/injectable.ts";
import {
  type LogLevel,
  type LogTransport,
  loggerTransportInjectionToken,
  logLevels,
} from "#core/logging/contracts.ts";
import {
  environmentVariableInjectionToken2,
  isDebuggingInjectable,
} from "#core/platform/contracts.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { formatForConsole } from "./console-format.ts";

/** How much the console is told: what `LOG_LEVEL` says, when it names a level. */
export const logLevelInjectable = getInjectable({
  id: "log-level",
  causesSideEffects: true,
  instantiate: (di): LogLevel => {
    const asked = di.inject(environmentVariableInjectionToken2, "LOG_LEVEL").get()?.toLowerCase();

    return (
      logLevels.find((level) => level === asked) ??
      (di.inject(isDebuggingInjectable) ? "debug" : "info")
    );
  },
});

export const consoleLoggerTransportInjectable = getInjectable({
  id: "console-logger-transport",
  injectionToken: loggerTransportInjectionToken,
  causesSideEffects: true,
  instantiate: (di): LogTransport => {
    let timeOfLast: number | undefined;

    // Nobody may read any more, as when the program has ended that started us. That is no reason to end.
    for (const output of [process.stdout, process.stderr]) {
      output.on("error", noop);
    }

    return {
      level: di.inject(logLevelInjectable),
      log: (entry) => {
        console.log(formatForConsole(entry, entry.time - (timeOfLast ?? entry.time)));
        timeOfLast = entry.time;
      },
    };
  },
});
