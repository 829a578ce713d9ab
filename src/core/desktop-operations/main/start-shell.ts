/*
 * Starts the desktop shell and ties it to the application: later starts, refused links, signals
 * and the shell's end are all connected here. The start puts the shell into a cell, and whoever
 * injects the desktop reads it from there, so such code has to wait for `whenReady` first. When
 * the shell ends, the application is closed and the process exits with the resulting code.
 */
import { join } from "node:path";
import { applicationInformationToken } from "#core/application/contracts.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import {
  desktopInjectionToken,
  earlyStartInjectionToken,
} from "#core/desktop-access/main/contracts.ts";
import { waitUntilApplicationHasLoadedInjectable } from "#core/lifecycle/contracts.ts";
import { loggerInjectionToken } from "#core/logging/contracts.ts";
import { createOnceCell } from "#core/utilities/promises/once-cell.ts";
import { type Desktop, startDesktop } from "#desktop/main/start-desktop.ts";
import { openLinkInBrowserInjectionToken } from "../contracts.ts";
import {
  closeApplicationsOfPages,
  getPathToApplicationInjectable,
  shouldStartHiddenInjectable,
  whenReadyInjectable,
} from "./contracts.ts";
import { closeWithShellInjectable, exitProcessInjectable } from "./end.ts";
import { implement } from "./implement.ts";
import { mayCloseInjectable } from "./may-close.ts";
import { laterStartsInjectable } from "./starts.ts";

export const desktopCellInjectable = make("desktop-cell", () =>
  createOnceCell<Desktop>("the desktop shell"),
);

export const desktopInjectable = provide(desktopInjectionToken, (di) =>
  di.inject(desktopCellInjectable).get(),
);

/** Starts the shell when it is first injected. */
export const startOfShellInjectable = getInjectable({
  id: "start-of-shell",
  causesSideEffects: true,
  instantiate: async (di): Promise<void> => {
    const exitProcess = di.inject(exitProcessInjectable);
    const { contentSecurityPolicy } = di.inject(applicationInformationToken);
    const { beginning, takeLaterStarts } = di.inject(earlyStartInjectionToken);
    // Until the shell runs, nothing can be ending. The callback below reads this variable at each
    // call, so it picks up the shell's own function once that is assigned.
    let isEnding = () => false;
    // Handed over before the wait for the shell, so a start that arrives in the meantime is dealt
    // with as well.
    takeLaterStarts(
      async (start) => {
        // By then whoever wants to know of it listens.
        await di.inject(waitUntilApplicationHasLoadedInjectable)();
        di.inject(laterStartsInjectable).emit("start", start);
      },
      () => isEnding(),
    );

    // A hidden start passes no first page, any other start passes "/".
    const desktop = await startDesktop({
      beginning,
      pagesFolder: join(di.inject(getPathToApplicationInjectable)(), "static"),
      contentSecurityPolicy,
      onLink: di.inject(openRefusedLinkInjectable),
      letPagesFinish: closeApplicationsOfPages,
      mayClose: (windows) => di.inject(mayCloseInjectable)(windows),
      firstPage: di.inject(shouldStartHiddenInjectable)() ? undefined : "/",
    });

    isEnding = desktop.isEnding;
    // Must come before the closing and the signals are connected, as what they set off may inject
    // the desktop.
    di.inject(desktopCellInjectable).initialize(desktop);
    // Not awaited, because it settles only after the shell has ended, and `whenReady` would
    // otherwise wait just as long.
    void di.inject(closeWithShellInjectable)(desktop.ended).then(exitProcess);

    for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"] as const) {
      // Listening replaces the signal's default effect, so the shell can quit in order. As the
      // handler serves once, a second signal of the same kind ends the process at once, unless
      // something else listens for it.
      process.once(signal, () => {
        di.inject(loggerInjectionToken).info(`[DESKTOP-SHELL]: Quitting, as ${signal} tells`);
        void desktop.quit();
      });
    }
  },
});

export const whenReady = implement(
  whenReadyInjectable,
  (di) => () => di.inject(startOfShellInjectable),
);

/** Pages stay where they are: what would lead them away opens in the user's browser. */
export const openRefusedLinkInjectable = make(
  "open-refused-link",
  (di) => async (address: string) => {
    // A refused scheme such as "file:" rejects in the link operation and ends here as a log entry.
    try {
      await di.inject(openLinkInBrowserInjectionToken)(address);
    } catch (error) {
      di.inject(loggerInjectionToken).error("[ELECTRON-WINDOW]: failed to open browser", { error });
    }
  },
);
