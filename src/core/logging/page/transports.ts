import { getInjectable2 } from "#core/container/injectable.ts";
import { mainProcessInjectionToken } from "#core/desktop-operations/page/contracts.ts";
import { involveInGracefulCloseOfApplicationInjectionToken } from "#core/graceful-close/contracts.ts";
import { toPrintable } from "#core/utilities/texts/printable.ts";
import { type LogEntry, type LogTransport, loggerTransportInjectionToken } from "../contracts.ts";
import { ipcFileLoggerChannel } from "../window-entries.ts";

export const browserLoggerTransportInjectable = getInjectable2({
  id: "browser-logger-transport",
  injectionToken: loggerTransportInjectionToken,
  causesSideEffects: true,
  instantiate: () => (): LogTransport => ({
    level: "info",
    log: ({ level, message, data }) =>
      console[level === "silly" ? "debug" : level](message, ...data),
  }),
});

const millisecondsOfBatch = 100;

/** Takes entries to the main process, which writes them to a file. */
export const ipcLogTransportInjectable = getInjectable2({
  id: "renderer-file-logger-transport",
  injectionToken: loggerTransportInjectionToken,
  consumptions: [mainProcessInjectionToken, involveInGracefulCloseOfApplicationInjectionToken],
  instantiate: (di) => (): LogTransport => {
    const batch: LogEntry[] = [];
    let isClosing = false;

    const send = () => {
      if (batch.length > 0) {
        // Messages of the usual kind would also go to every window. The batch is emptied before, for what
        // can't be sent must not keep back all that follows.
        di.inject(mainProcessInjectionToken)().send(ipcFileLoggerChannel.id, batch.splice(0));
      }
    };

    di.inject(involveInGracefulCloseOfApplicationInjectionToken)()("send-log-entries", () => {
      isClosing = true;
      send();
    });

    return {
      level: "info",
      log: (entry) => {
        // What was given may have changed by the time that it is sent.
        batch.push({ ...entry, data: entry.data.map(toPrintable) });

        if (isClosing || entry.level === "error") {
          // The page may soon be gone, or hang.
          send();
        } else if (batch.length === 1) {
          setTimeout(send, millisecondsOfBatch);
        }
      },
    };
  },
});
