import type { LogEntry } from "#core/logging/contracts.ts";
import { getMessageChannel } from "#core/messaging/contracts.ts";

/** Takes what a window logs to the main process, which writes it to a file. */
export const ipcFileLoggerChannel = getMessageChannel<LogEntry>("ipc-file-logger");
