/*
 * Connects the events of an opened window to the listeners for troubles, and gives them the means
 * to reload it, question its user or end its process. Each listener is created once per opening,
 * so it can keep state for that window. A flag turns the repeated reports of a hang into one first
 * report and later ones that carry the time.
 */
import { make } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { wentDownSearchParam } from "#core/failures/contracts.ts";
import { loggerInjectionToken } from "#core/logging/contracts.ts";
import type { DesktopWindow } from "#desktop/main/windows/desktop-window.ts";
import {
  type TroublesOfWindow,
  troublesOfWindowInjectionToken,
  type WindowInTrouble,
} from "./contracts.ts";

/** Tells of the troubles of a window that has opened, until it closes. */
export const tellTroublesInjectable = make(
  "tell-troubles",
  (di) =>
    (
      { id, kind, giveUp }: Pick<WindowInTrouble, "id" | "kind" | "giveUp">,
      window: DesktopWindow,
    ) => {
      const logger = di.inject(loggerInjectionToken);
      const closed = new AbortController();
      let isResponsive = true;

      const listeners = di.injectMany(troublesOfWindowInjectionToken).map((getListener) =>
        getListener({
          id,
          kind,
          reload: async () => {
            const address = new URL(await window.address());
            // Set replaces an earlier value, so the address doesn't grow with repeated crashes.
            address.searchParams.set(wentDownSearchParam, "true");
            await window.load(address.href);
          },
          // The question ends when the listener takes it back or when the window closes, whichever
          // comes first.
          ask: (question, signal) =>
            di.inject(desktopInjectionToken).ask(question, {
              window,
              signal: AbortSignal.any([signal, closed.signal]),
            }),
          crashRenderer: window.endProcess,
          giveUp,
        }),
      );

      const tell = (trouble: (listener: TroublesOfWindow) => void) => listeners.forEach(trouble);

      window.on("close", () => closed.abort());
      window.on("processGone", (details) => {
        // The next page starts as answering, so its first hang is reported as a new one.
        isResponsive = true;
        tell(({ renderProcessGone }) => renderProcessGone(details));
      });
      window.on("notAnswering", ({ milliseconds }) => {
        // Only the first report in a row logs and tells of a new hang. The later ones pass on
        // their milliseconds, which listeners can add up.
        if (isResponsive) {
          isResponsive = false;
          logger.info(`[ELECTRON-WINDOW]: window has become unresponsive "${id}"`);
          tell(({ unresponsive }) => unresponsive());
        } else {
          tell(({ stillUnresponsive }) => stillUnresponsive(milliseconds));
        }
      });
      window.on("answering", () => {
        isResponsive = true;
        logger.info(`[ELECTRON-WINDOW]: window has become responsive again "${id}"`);
        tell(({ responsive }) => responsive());
      });
    },
);
