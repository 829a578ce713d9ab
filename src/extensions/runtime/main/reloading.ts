/*
 * Reloads all windows at the same time and finishes once each has reloaded or failed. Failures are
 * handled window by window, so that one of them neither keeps the other windows from reloading nor
 * makes the whole call reject.
 */
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { unlessConnectionEnded } from "#desktop/connection/peer.ts";
import { reloadAllWindowsInjectable } from "../reloading.ts";

export const reloadAllWindowsImplementation = implement(
  reloadAllWindowsInjectable,
  (di) => async () => {
    const logError = di.inject(logErrorInjectionToken);
    const { windows } = di.inject(desktopInjectionToken);

    await Promise.all(
      windows.all().map((window) =>
        window
          .reload()
          // Its user may close it meanwhile.
          .catch(unlessConnectionEnded)
          .catch((error: unknown) => logError("[EXTENSIONS]: reloading a window failed", error)),
      ),
    );
  },
);
