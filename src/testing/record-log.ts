import type { Container } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { type LogLevel, loggerTransportInjectionToken } from "#core/logging/contracts.ts";

/** Adds the messages to the list that a process logs at this level and the more severe ones. */
export const recordLog = (di: Container, logged: string[], level: LogLevel = "warn"): void =>
  di.register(
    getInjectable({
      id: "record-log",
      injectionToken: loggerTransportInjectionToken,
      instantiate: () => ({ level, log: ({ message }) => logged.push(message) }),
    }),
  );
