import { getMessageChannel } from "#core/messaging/contracts.ts";
import type { LogEntry } from "./contracts.ts";

/** Takes what windows log to the main process, which writes it to a file. */
export const ipcFileLoggerChannel = getMessageChannel<readonly LogEntry[]>("ipc-file-logger");
