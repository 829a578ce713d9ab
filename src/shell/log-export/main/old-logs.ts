import { existsSync } from "node:fs";
import { readdir, rm } from "node:fs/promises";
import { join } from "node:path";
import { anytimeAfterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import { directoryForLogsInjectionToken } from "#core/application-paths/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";

const longestKeptMs = 30 * 24 * 60 * 60_000;

/** When a run began whose folder has this name: "2026-11-20T09-41-00.000Z". No number for any other name. */
const parseNameOfRun = (name: string) => Date.parse(name.replace(/T(\d\d)-(\d\d)-/, "T$1:$2:"));

/** Removes the logs of runs that nobody asks about any more. */
export const removeOldLogsInjectable = getInjectable({
  id: "remove-old-logs",
  injectionToken: anytimeAfterApplicationIsLoadedInjectionToken,
  instantiate: (di) => ({
    run: async () => {
      try {
        const folder = await di.inject(directoryForLogsInjectionToken);
        const isOld = (name: string) => Date.now() - parseNameOfRun(name) > longestKeptMs;
        // The first run may have written nothing yet.
        const old = existsSync(folder) ? (await readdir(folder)).filter(isOld) : [];
        await Promise.all(old.map((name) => rm(join(folder, name), { recursive: true })));
      } catch (error) {
        di.inject(logWarningInjectionToken)("[LOGS]: Old logs could not be removed", error);
      }
    },
  }),
});
