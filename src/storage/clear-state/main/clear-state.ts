/*
 * Removes the folders of persisted state from the user data folder when the command line holds the
 * switch. It runs before Electron is ready and after the application paths are set up. A folder
 * that can't be removed is logged and counted, and the closing message tells the number.
 */
import { beforeElectronIsReadyInjectionToken } from "#core/application/contracts.ts";
import { setupAppPathsInjectable } from "#core/application-paths/main/contracts.ts";
import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getNamedAppPathInjectable } from "#core/desktop-operations/main/contracts.ts";
import { loggerInjectionToken } from "#core/logging/contracts.ts";
import { commandLineArgumentsInjectable } from "#core/platform/contracts.ts";
import { removePathSyncInjectable } from "#storage/file-system/contracts.ts";

/**
 * Names within the user data folder; what isn't listed stays untouched.
 */
const folderNames = ["ostrel-local-storage", "ostrel-local-storage-v2", "persisted-state"];

/** Lets users start afresh with the switch "--clear-state". */
export const clearStateOnFlagInjectable = getInjectable({
  id: "clear-state-on-flag",
  injectionToken: beforeElectronIsReadyInjectionToken,
  causesSideEffects: true,
  instantiate: (di) => {
    const joinPaths = di.inject(joinPathsInjectionToken);
    const logger = di.inject(loggerInjectionToken);
    const removePath = di.inject(removePathSyncInjectable);

    const clear = (userData: string) => {
      logger.info("Clearing persisted state due to --clear-state flag");
      let failures = 0;

      for (const name of folderNames) {
        const path = joinPaths(userData, name);
        // A failure comes back as a result, so the loop goes on to the next folder.
        const removed = removePath(path);

        if (!removed.isOk) {
          failures += 1;
          logger.warn(`Failed to remove ${path}: ${removed.error.message}`);
        }
      }

      logger.info(
        failures > 0
          ? `Persisted state clearing completed with ${failures} failure(s)`
          : "Persisted state cleared",
      );
    };

    return {
      run: () => {
        // Looks for the exact argument: "--clear-state=1" doesn't count.
        if (!di.inject(commandLineArgumentsInjectable).includes("--clear-state")) {
          return;
        }

        // Asked for at run time, when the paths have been set up, and not at instantiation.
        const userData = di.inject(getNamedAppPathInjectable)("userData");

        // Without this path the folder names don't tell where to remove anything.
        if (!userData) {
          logger.warn("Cannot clear state: userData path is not available");

          return;
        }

        clear(userData);
      },
      runAfter: setupAppPathsInjectable,
    };
  },
});
