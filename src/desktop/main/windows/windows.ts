import { setTimeout } from "node:timers/promises";
import {
  type PageState,
  pageStateMessage,
  pathOfFileRequest,
  pointerRequest,
} from "../../connection/page-messages.ts";
import { connectionEnded, unlessConnectionEnded } from "../../connection/peer.ts";
import type { Services } from "../../connection/services.ts";
import type { Bounds, Display } from "../../contracts.ts";
import { createEvents, type Events } from "../../events.ts";
import type { DevTools } from "../browser/devtools.ts";
import type { Browser } from "../browser/start-browser.ts";
import type { Admission } from "../pages/admission.ts";
import type { PageConnections } from "../pages/page-connections.ts";
import { type BrowserWindow, createBrowserWindows } from "./browser-windows.ts";
import { type CreatedWindow, createWindow } from "./create-window.ts";
import type { DesktopWindow, LetPagesFinish, MayClose, WindowOptions } from "./desktop-window.ts";
import { guardPage } from "./guard-page.ts";
import { readDisplays } from "./read-displays.ts";
import { createWantedLinks } from "./wanted-links.ts";

export type Windows = {
  /** Gives a new window, hidden, while its page loads. */
  readonly open: (options: WindowOptions) => Promise<DesktopWindow>;
  readonly all: () => readonly DesktopWindow[];
  /** The window that the user is in, or was in last. */
  readonly current: () => DesktopWindow | undefined;
  /** Where in the current window the user pointed last, in the desktop's coordinates. */
  readonly pointer: () => Promise<Pick<Bounds, "x" | "y"> | undefined>;
  readonly displays: () => Promise<readonly Display[]>;
  readonly on: Events<{ readonly opened: DesktopWindow }>["on"];
};

class PageEnded extends Error {}

/** In milliseconds. A page in one process with another that hangs answers nothing either. */
const preparationTimeLimit = 20_000;

export const createWindows = async (context: {
  readonly browser: Browser;
  readonly connections: PageConnections<DesktopWindow>;
  readonly services: Services<DesktopWindow>;
  readonly origin: string;
  readonly admission: Admission;
  readonly onLink: (address: string) => void;
  readonly quit: () => void;
  readonly isEnding: () => boolean;
  readonly letPagesFinish: LetPagesFinish;
  readonly mayClose: MayClose;
  readonly firstPage?: string | undefined;
}): Promise<Windows> => {
  const { browser, services, origin, admission, onLink } = context;
  const { devTools } = browser;
  const { on, emit } = createEvents<{ readonly opened: DesktopWindow }>();
  const open = new Map<DesktopWindow, CreatedWindow>();
  let lastFocused: DesktopWindow | undefined;
  const links = createWantedLinks(onLink);
  const openInBrowser = await createBrowserWindows(browser, links.confirm);

  services.onMessage(pageStateMessage, (state, window) =>
    open.get(window)?.takePageState(state as PageState),
  );
  services.onRequest(pathOfFileRequest, (eventName, window) =>
    window.pathOfShownFile(String(eventName)),
  );

  const endAll = () => {
    for (const window of [...open.values()]) {
      window.end();
    }
  };
  browser.ended.then(endAll, endAll);

  const openAdmitted = async (address: string) => {
    await admission.admit();
    const window = await openInBrowser(address);

    if (await admission.isAdmitted()) {
      return window;
    }

    // It was lost with the last window before. It stays while this one is there for a further one.
    await admission.admit();
    const admitted = await openInBrowser(address);
    await devTools.send("Target.closeTarget", { targetId: window.targetId });

    return admitted;
  };

  /** A window that is opened before anybody asks for it, by its address. */
  const ahead = new Map<string, Promise<BrowserWindow>>();

  const openAhead = async (path: string) => {
    const address = new URL(path, origin).href;
    const opening = openAdmitted(address);
    ahead.set(address, opening);

    try {
      const { targetId } = await opening;
      devTools.on("Target.targetCrashed", (crashed) => {
        if (crashed.targetId === targetId) {
          ahead.delete(address);
        }
      });
    } catch {
      // Who asks for it tries again, and is told why that fails.
      ahead.delete(address);
    }
  };

  const getBrowserWindow = (address: string) => {
    const window = ahead.get(address) ?? openAdmitted(address);
    ahead.delete(address);

    return window;
  };

  const prepare = (created: CreatedWindow, page: DevTools, mainFrameId: string) => {
    const guardAndFollow = async () => {
      await guardPage(page, { mainFrameId, origin, links });
      // Last, since the page can connect from then on: listeners added to the new window miss nothing.
      await created.followLoads();
    };

    // A page whose process has ended answers nothing.
    const crash = new Promise<never>((_, reject) =>
      created.window.on("processGone", ({ reason }) =>
        reject(new PageEnded(`The page ended while its window opened: ${reason}`)),
      ),
    );

    const failWhenLate = async () => {
      await setTimeout(preparationTimeLimit, undefined, { ref: false });
      throw new Error("The page did not answer while its window opened");
    };

    return Promise.race([created.unlessClosed(guardAndFollow), crash, failWhenLate()]);
  };

  const openOnce = async (options: WindowOptions) => {
    // As the browser tells it.
    const address = new URL(options.address, origin).href;
    const { targetId, sessionId, windowId } = await getBrowserWindow(address);
    const page = devTools.session(sessionId);
    const created = createWindow(options, { ...context, devTools, page, targetId, windowId });
    const { window } = created;

    open.set(window, created);
    window.on("focus", () => {
      lastFocused = window;
    });
    window.on("close", () => open.delete(window));
    emit("opened", window);

    try {
      await prepare(created, page, targetId);
    } catch (error) {
      // Nobody else has the window yet.
      await window.close();
      throw error;
    }

    if (!open.has(window)) {
      throw connectionEnded("The window was closed while it opened");
    }

    return window;
  };

  const openWindow = (options: WindowOptions) =>
    openOnce(options).catch((error: unknown) => {
      if (error instanceof PageEnded) {
        return openOnce(options);
      }

      throw error;
    });

  const current = () =>
    lastFocused && open.has(lastFocused)
      ? lastFocused
      : [...open.keys()].findLast((window) => window.isAnswering());

  if (context.firstPage) {
    // Whoever waits for us has much to do next, and would keep the browser waiting for us.
    await openAhead(context.firstPage);
  }

  return {
    open: openWindow,
    all: () => [...open.keys()],
    current,
    pointer: async () => {
      const pointer = await current()?.page.request(pointerRequest).catch(unlessConnectionEnded);

      return pointer as Pick<Bounds, "x" | "y"> | undefined;
    },
    displays: () => readDisplays(devTools),
    on,
  };
};
