/*
 * Writes log entries to files in a folder named after the start of the run. Main's own entries and
 * those that windows send over a channel take the same path: a transport for a file name formats
 * the entry and hands the text to a rotating file. The folder is found asynchronously, so the
 * first lines wait in memory until it is known.
 */
import { join } from "node:path";
import { directoryForLogsInjectionToken } from "#core/application-paths/contracts.ts";
import { getInjectable, getInjectable2 } from "#core/container/injectable.ts";
import { involveInGracefulCloseOfApplicationInjectionToken } from "#core/graceful-close/contracts.ts";
import { type LogTransport, loggerTransportInjectionToken } from "#core/logging/contracts.ts";
import { getMessageChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { ipcFileLoggerChannel } from "../window-entries.ts";
import { formatForFile } from "./file-format.ts";
import { createRotatingFile } from "./rotating-file.ts";

/** The folder that only this run of the application writes its logs to. */
export const appInstanceDirectoryInjectable = getInjectable({
  id: "app-instance-directory",
  causesSideEffects: true,
  // "2026-12-21T19:40:00.000Z" becomes "2026-12-21T19-40-00.000Z", which still sorts by time.
  instantiate: async (di) => {
    // Not every file system takes a colon.
    const start = new Date().toISOString().replaceAll(":", "-");

    return join(await di.inject(directoryForLogsInjectionToken), start);
  },
});

/** Writes to the file of a name: "ostrel-main.log". */
export const fileTransportInjectable = getInjectable2({
  id: "file-transport",
  causesSideEffects: true,
  consumptions: [involveInGracefulCloseOfApplicationInjectionToken],
  instantiate: (di) => {
    const involveInGracefulClose = di.inject(involveInGracefulCloseOfApplicationInjectionToken)();

    return (name: string): LogTransport => {
      // A function rather than a path, so that a transport can be had and logged to at once,
      // before the folder is known.
      const getPath = async () => join(await di.inject(appInstanceDirectoryInjectable)(), name);
      // A file holds 1 MiB, and 16 are kept, so a name takes up about 16 MiB at most.
      const file = createRotatingFile(getPath, { bytesOfFile: 1024 * 1024, files: 16 });
      // Closing has to wait for `written`, or lines that still wait for the path would be lost.
      // Later lines are written synchronously and need no waiting.
      involveInGracefulClose(`write-logs(${name})`, file.written);

      return { level: "debug", log: (entry) => file.write(formatForFile(entry)) };
    };
  },
});

export const fileLoggerTransportInjectable = getInjectable({
  id: "file-logger-transport",
  injectionToken: loggerTransportInjectionToken,
  instantiate: (di) => di.inject(fileTransportInjectable, "ostrel-main.log"),
});

/** All windows share one file. */
export const ipcFileLoggingListenerInjectable = getMessageChannelListenerInjectable({
  id: "ipc-file-logging",
  channel: ipcFileLoggerChannel,
  getHandler: (di) => {
    // The entry keeps the time that came with it, so the file tells when the window logged, not
    // when main received it.
    const { log } = di.inject(fileTransportInjectable, "ostrel-renderer-root-frame.log");

    return log;
  },
});
