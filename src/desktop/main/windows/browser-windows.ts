import { setTimeout } from "node:timers/promises";
import type { Protocol } from "devtools-protocol";
import type { Browser } from "../browser/start-browser.ts";

/** A window that the browser has opened, as its commands name it. */
export type BrowserWindow = {
  readonly targetId: string;
  readonly sessionId: string;
  readonly windowId: number;
};

type Awaited = {
  readonly address: string;
  readonly resolve: (window: Promise<BrowserWindow>) => void;
};

/** Far enough from every display that a window is not seen before it is shown. */
const outOfSight = { left: -20_000, top: -20_000 };

/** The browser opens all windows as small as can be, and leaves the developer tools so. */
const sizeOfDeveloperTools = { width: 1000, height: 700 };

const openingTimeLimit = 20_000;

/**
 * Opens windows of the browser, hidden, which load an address. What a page opens is closed, and told: the
 * browser lets pages do so only when the user has clicked there.
 */
export const createBrowserWindows = async (
  browser: Browser,
  onOpenedByPage: () => void,
): Promise<(address: string) => Promise<BrowserWindow>> => {
  const { devTools } = browser;
  const awaited: Awaited[] = [];

  const place = async (targetId: string, bounds: Protocol.Browser.Bounds) => {
    const { windowId } = await devTools.send("Browser.getWindowForTarget", { targetId });
    await devTools.send("Browser.setWindowBounds", { windowId, bounds });

    return windowId;
  };

  devTools.on("Target.attachedToTarget", ({ targetInfo, sessionId, waitingForDebugger }) => {
    const { targetId, type, url } = targetInfo;
    const index = awaited.findIndex(({ address }) => address === url);
    const [opening] = index >= 0 ? awaited.splice(index, 1) : [];

    if (opening) {
      opening.resolve(
        place(targetId, outOfSight).then((windowId) => ({ targetId, sessionId, windowId })),
      );
    } else if (url.startsWith("devtools:")) {
      // The user may have closed them again.
      place(targetId, sizeOfDeveloperTools).catch(() => {});
    } else if (type === "page") {
      devTools.send("Target.closeTarget", { targetId }).catch(() => {});
      onOpenedByPage();
    }

    if (waitingForDebugger) {
      const { send } = devTools.session(sessionId);
      send("Runtime.runIfWaitingForDebugger").catch(() => {});
    }
  });

  await Promise.all([
    devTools.send("Target.setDiscoverTargets", { discover: true }),
    devTools.send("Target.setAutoAttach", {
      autoAttach: true,
      waitForDebuggerOnStart: true,
      flatten: true,
    }),
  ]);

  return async (address) => {
    const opened = Promise.withResolvers<BrowserWindow>();
    const opening = { address, resolve: opened.resolve };
    awaited.push(opening);
    await browser.openWindow(address);

    const window = await Promise.race([
      opened.promise,
      setTimeout(openingTimeLimit, undefined, { ref: false }),
    ]);

    if (!window) {
      // Should it come after all, it is closed.
      awaited.splice(awaited.indexOf(opening), 1);
      throw new Error(`The browser opened no window for ${address}`);
    }

    return window;
  };
};
