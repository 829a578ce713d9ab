import { getInjectable } from "#core/container/injectable.ts";
import { mainProcessInjectionToken } from "#core/desktop-access/page/contracts.ts";
import { type LogTransport, loggerTransportInjectionToken } from "#core/logging/contracts.ts";
import { toPrintable } from "#core/utilities/texts/printable.ts";
import { ipcFileLoggerChannel } from "../window-entries.ts";

export const browserLoggerTransportInjectable = getInjectable({
  id: "browser-logger-transport",
  injectionToken: loggerTransportInjectionToken,
  causesSideEffects: true,
  instantiate: (): LogTransport => ({
    level: "info",
    log: ({ level, message, data }) =>
      console[level === "silly" ? "debug" : level](message, ...data),
  }),
});

/** Takes entries to the main process, which writes them to a file. */
export const ipcLogTransportInjectable = getInjectable({
  id: "renderer-file-logger-transport",
  injectionToken: loggerTransportInjectionToken,
  instantiate: (di): LogTransport => ({
    level: "info",
    log: (entry) =>
      // Messages of the usual kind would also go to every window.
      di
        .inject(mainProcessInjectionToken)
        .send(ipcFileLoggerChannel.id, { ...entry, data: entry.data.map(toPrintable) }),
  }),
});
