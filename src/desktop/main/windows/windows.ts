import { setTimeout } from "node:timers/promises";
import {
  type PageState,
  pageStateMessage,
  pathOfFileRequest,
} from "../../connection/page-messages.ts";
import type { Services } from "../../connection/services.ts";
import type { Display } from "../../contracts.ts";
import type { Browser } from "../browser/start-browser.ts";
import { createEvents, type Events } from "../events.ts";
import type { PageConnections } from "../pages/page-connections.ts";
import { type CreatedWindow, createWindow } from "./create-window.ts";
import type { DesktopWindow, WindowOptions } from "./desktop-window.ts";
import { guardPage } from "./guard-page.ts";

/** The empty page of a new window, by whose number we know it when the browser has opened it. */
const emptyPage = "/empty.html?window=";

/** Far enough from every display that the window is not seen before it is shown. */
const outOfSight = -20_000;

const openingTimeLimit = 20_000;

export type Windows = {
  /** Gives a new window, hidden and empty. */
  readonly open: (options: WindowOptions) => Promise<DesktopWindow>;
  readonly all: () => readonly DesktopWindow[];
  readonly displays: () => Promise<readonly Display[]>;
  readonly on: Events<WindowsEvents>["on"];
};

export type WindowsEvents = {
  readonly opened: DesktopWindow;
  readonly allClosed: undefined;
};

export const createWindows = async (context: {
  readonly browser: Browser;
  readonly connections: PageConnections<DesktopWindow>;
  readonly services: Services<DesktopWindow>;
  readonly origin: string;
  /** Lets the browser have our pages. It forgets that with its last window. */
  readonly admitBrowser: () => Promise<void>;
  readonly onLink: (address: string) => void;
  readonly quit: () => void;
}): Promise<Windows> => {
  const { browser, connections, services, origin, admitBrowser, onLink, quit } = context;
  const { devTools } = browser;
  const { on, emit } = createEvents<WindowsEvents>();
  const open = new Map<DesktopWindow, CreatedWindow>();
  const expected = new Map<string, (target: { id: string; sessionId: string }) => void>();
  let opened = 0;

  devTools.on("Target.attachedToTarget", ({ targetInfo, sessionId, waitingForDebugger }) => {
    const { targetId: id, type, url } = targetInfo;
    const expecting = expected.get(url);

    if (expecting) {
      expected.delete(url);
      expecting({ id, sessionId });
      return;
    }

    // What else opens comes from a page: the link itself was told already.
    if (type === "page") {
      devTools.send("Target.closeTarget", { targetId: id }).catch(() => {});
    }

    if (waitingForDebugger) {
      devTools
        .session(sessionId)
        .send("Runtime.runIfWaitingForDebugger")
        .catch(() => {});
    }
  });

  services.onMessage(pageStateMessage, (state, window) =>
    open.get(window)?.takePageState(state as PageState),
  );
  services.onRequest(pathOfFileRequest, (eventName, window) =>
    window.pathOfShownFile(String(eventName)),
  );

  const attach = async (url: string) => {
    const attached = new Promise<{ id: string; sessionId: string }>((resolve) => {
      expected.set(url, resolve);
    });
    browser.openWindow(url);

    const target = await Promise.race([
      attached,
      setTimeout(openingTimeLimit, undefined, { ref: false }),
    ]);
    expected.delete(url);

    if (!target) {
      throw new Error(`The browser opened no window for ${url}`);
    }

    return target;
  };

  const openWindow = async (options: WindowOptions) => {
    opened += 1;
    const address = `${origin}${emptyPage}${opened}`;
    await admitBrowser();
    const { id: targetId, sessionId } = await attach(address);
    const page = devTools.session(sessionId);

    const { windowId } = await devTools.send("Browser.getWindowForTarget", { targetId });
    const { width, height } = options.bounds;
    await devTools.send("Browser.setWindowBounds", {
      windowId,
      bounds: { left: outOfSight, top: outOfSight, width, height },
    });

    const created = createWindow(options, { devTools, page, targetId, windowId, origin, quit });
    const { window } = created;
    const { key, release } = connections.admit(window, created.seatPage);

    open.set(window, created);
    window.on("close", () => {
      open.delete(window);
      release();

      if (open.size === 0) {
        emit("allClosed", undefined);
      }
    });

    // The page answers these only once it runs, so awaiting one before the last would wait for ever.
    await Promise.all([
      page.send("Page.enable"),
      guardPage(page, { mainFrameId: targetId, origin, key, onLink }),
      page.send("Runtime.runIfWaitingForDebugger"),
      // Once more: the end of the window before may have reached the browser's memory only now.
      admitBrowser(),
    ]);
    emit("opened", window);

    return window;
  };

  await Promise.all([
    devTools.send("Target.setDiscoverTargets", { discover: true }),
    devTools.send("Target.setAutoAttach", {
      autoAttach: true,
      waitForDebuggerOnStart: true,
      flatten: true,
    }),
  ]);

  return {
    open: openWindow,
    all: () => [...open.keys()],
    displays: async () => {
      const { screenInfos } = await devTools.send("Emulation.getScreenInfos");

      return screenInfos.map((screen) => ({
        id: Number(screen.id),
        workArea: {
          x: screen.availLeft,
          y: screen.availTop,
          width: screen.availWidth,
          height: screen.availHeight,
        },
        isPrimary: screen.isPrimary,
      }));
    },
    on,
  };
};
