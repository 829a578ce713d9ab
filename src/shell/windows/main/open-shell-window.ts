/*
 * Opens a window and sees its page through to the point where the window can be shown. Opening
 * waits until pages are served, starts the caller's preparation, creates the window in its kept or
 * usual place, and hands it over before the page has loaded. It then waits for the page, with one
 * retry, and last for the preparation. The setTimeout imported here is the one that returns a
 * promise.
 */
import { setTimeout } from "node:timers/promises";
import { make } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { type Logger, loggerInjectionToken } from "#core/logging/contracts.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { isConnectionEnded } from "#desktop/connection/peer.ts";
import type { DesktopWindow } from "#desktop/main/windows/desktop-window.ts";
import { ostrelProxyInitializationBarrierInjectionToken } from "#kube/internal-proxy/contracts.ts";
import type { OstrelWindowOptions } from "./contracts.ts";
import { keepPlaceInjectable, readKeptPlaceInjectable } from "./kept-places.ts";
import { getOpeningPlace } from "./placing.ts";
import { tellTroublesInjectable } from "./troubles.ts";

/** Makes a window where it belongs, hidden, while its page loads. */
export const createShellWindowInjectable = make(
  "create-shell-window",
  (di) => async (options: OstrelWindowOptions, address: string) => {
    // Windows that are given the same placeId share one kept place. Without it, each id has its
    // own.
    const { id, placeId = id, title, minWidth, minHeight, resizable } = options;
    const { onFocus, onBlur, onDomReady } = options;
    const { windows } = di.inject(desktopInjectionToken);

    // Both are needed before the window is made, as the kept place has to be checked against the
    // displays connected now.
    const [kept, displays] = await Promise.all([
      di.inject(readKeptPlaceInjectable)(placeId),
      windows.displays(),
    ]);

    // Opening already starts to load the address, which is why the first try below only awaits
    // window.loaded.
    const window = await windows.open({
      ...getOpeningPlace(options, kept, displays),
      address,
      title,
      minimumSize: { width: minWidth, height: minHeight },
      isResizable: resizable,
    });

    window.on("focus", () => onFocus?.());
    window.on("blur", () => onBlur?.());
    window.on("documentReady", () => onDomReady?.());
    logLife(id, window, di.inject(loggerInjectionToken));
    // The kept place goes along because the layout alone doesn't tell all of it. A window that
    // opens in full screen and was maximised before has to stay known as maximised.
    di.inject(keepPlaceInjectable)(placeId, window, kept);

    return window;
  },
);

const logLife = (id: string, window: DesktopWindow, { info, error }: Logger) => {
  window.on("processGone", (details) =>
    error(`[ELECTRON-WINDOW]: webContents renderer process has disappeared "${id}"`, details),
  );
  window.on("loadFailed", (details) =>
    error(`[ELECTRON-WINDOW]: Failed to load window "${id}"`, details),
  );
  window.on("close", () => info(`[ELECTRON-WINDOW]: webContents for "${id}" has been destroyed`));
};

const pauseBeforeSecondTry = 250;

/**
 * The first load was begun when the window was opened, so only the second is started here. If that
 * fails too, its error goes to the caller.
 */
const loadOrRetry = async (id: string, window: DesktopWindow, url: string, { warn }: Logger) => {
  try {
    await window.loaded;
  } catch (error) {
    if (isConnectionEnded(error)) {
      // It was closed, and loads nothing more.
      throw error;
    }

    warn(`[ELECTRON-WINDOW]: loadURL failed once for "${id}", retrying...`, { error });
    await setTimeout(pauseBeforeSecondTry);
    await window.load(url);
  }
};

/** Gives the window as soon as it is there, and resolves when it can be shown. */
export const openShellWindowInjectable = make(
  "open-shell-window",
  (di) => async (options: OstrelWindowOptions, onCreated: (window: DesktopWindow) => void) => {
    const { id, kind, getContentSource, beforeOpen } = options;
    const logger = di.inject(loggerInjectionToken);
    // Only the first barrier is used. Where none is registered, opening goes on at once.
    const [waitUntilPagesAreServed] = di.injectMany(ostrelProxyInitializationBarrierInjectionToken);

    await waitUntilPagesAreServed?.();
    // Asked for only after the barrier.
    const { url } = getContentSource();
    logger.info(`[ELECTRON-WINDOW]: Loading content for window "${id}" from url: ${url}...`);

    // Runs alongside the creation and loading of the window and is awaited only at the end, so a
    // slow preparation delays the showing but not the loading.
    const preparation = beforeOpen?.();
    // Its failure is told at the end. Until then it is no unhandled one.
    preparation?.catch(noop);

    const window = await di.inject(createShellWindowInjectable)(options, url);
    // Never resolves, only rejects, so in the race below it can end the waiting but can't pass for
    // a loaded page.
    const givenUp = Promise.withResolvers<never>();
    const giveUp = () =>
      givenUp.reject(new Error(`The page of window "${id}" crashed whenever it was loaded`));
    di.inject(tellTroublesInjectable)({ id, kind, giveUp }, window);
    // Called before the page is awaited, so the caller can already close the window while it
    // loads. If the callback throws, the opening ends here with that error.
    onCreated(window);

    // The race listens to both promises, so whichever rejects after the other has settled doesn't
    // become an unhandled rejection.
    await Promise.race([loadOrRetry(id, window, url, logger), givenUp.promise]);
    logger.info(`[ELECTRON-WINDOW]: Window "${id}" loaded`);
    await preparation;
  },
);
