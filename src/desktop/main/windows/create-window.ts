import { setTimeout } from "node:timers/promises";
import { pageKeyEvent } from "../../connection/addresses.ts";
import type { PageState } from "../../connection/page-messages.ts";
import { createEvents, releaseAll } from "../../events.ts";
import type { DevTools } from "../browser/devtools.ts";
import type { PageConnections } from "../pages/page-connections.ts";
import type {
  DesktopWindow,
  LetPagesFinish,
  MayClose,
  WindowEvents,
  WindowOptions,
} from "./desktop-window.ts";
import { createPageLoads } from "./page-loads.ts";
import { createPageSeat } from "./page-seat.ts";
import { pathOfShownFile } from "./path-of-file.ts";
import { createPlacement } from "./placement.ts";
import { runRole } from "./run-role.ts";
import { watchAnswering } from "./watch-answering.ts";
import { createWindowLayout } from "./window-layout.ts";

export type CreatedWindow = {
  readonly window: DesktopWindow;
  readonly takePageState: (state: PageState) => void;
  /** Begins to tell of the page's loads, those so far included. */
  readonly followLoads: () => Promise<void>;
  /** Does something with the window, and takes it for no failure when that is closed meanwhile. */
  readonly unlessClosed: (action: () => Promise<unknown>) => Promise<void>;
  /** The window has gone. */
  readonly end: () => void;
};

/** Drives one window of the browser, known to it by these ids. */
export const createWindow = (
  options: WindowOptions,
  context: {
    readonly devTools: DevTools;
    readonly page: DevTools;
    readonly targetId: string;
    readonly windowId: number;
    readonly origin: string;
    readonly connections: PageConnections<DesktopWindow>;
    readonly quit: () => void;
    readonly isEnding: () => boolean;
    readonly letPagesFinish: LetPagesFinish;
    readonly mayClose: MayClose;
  },
): CreatedWindow => {
  const { devTools, page, targetId, windowId, origin, connections, quit, letPagesFinish } = context;
  const { isEnding, mayClose } = context;
  const { title: ownTitle = "" } = options;
  const events = createEvents<WindowEvents>();
  const { on, emit } = events;
  const layout = createWindowLayout(options, createPlacement(devTools, windowId), emit);
  const { follow, loaded, load, reload, address } = createPageLoads(page, targetId, events);
  const seat = createPageSeat(emit);

  const watch = () =>
    watchAnswering(page, {
      notAnswering: (milliseconds) => emit("notAnswering", { milliseconds }),
      answering: () => emit("answering", undefined),
    });
  let watching = watch();

  on("documentReady", () => {
    // What the page before has not answered says nothing of this one.
    watching.stop();
    watching = watch();
    const expression = `document.title ||= ${JSON.stringify(ownTitle)}`;
    // As if the user had touched the page: otherwise the browser lets it hold up nobody who closes its window, and it
    // may have taken over what he has typed elsewhere. The page may have gone again.
    unlessClosed(() => page.send("Runtime.evaluate", { expression, userGesture: true })).catch(
      () => {},
    );
  });

  const releases = [
    devTools.on("Target.targetCrashed", ({ targetId: crashed, status, errorCode }) => {
      if (crashed === targetId) {
        watching.stop();
        emit("processGone", { reason: status, exitCode: errorCode });
      }
    }),
    devTools.on("Target.targetDestroyed", ({ targetId: destroyed }) => {
      if (destroyed === targetId) {
        end();
      }
    }),
  ];

  const end = () => {
    watching.stop();
    releaseAll(releases);
    emit("close", undefined);
  };

  const closed = new Promise<true>((resolve) => on("close", () => resolve(true)));

  /** The browser tells that a window has gone a moment after it did, or refused, what was asked of it. */
  const isClosedSoon = () => Promise.race([closed, setTimeout(500, false, { ref: false })]);

  /** Nobody misses what a window could not do because it was closed meanwhile. */
  const unlessClosed = async (action: () => Promise<unknown>) => {
    try {
      await action();
    } catch (error) {
      if (!(await isClosedSoon())) {
        throw error;
      }
    }
  };

  const evaluate = (expression: string) =>
    unlessClosed(() => page.send("Runtime.evaluate", { expression }));

  const focus = async () => {
    await layout.leave("minimized");
    await page.send("Page.bringToFront");
  };

  const isPageAnswering = () => layout.isShown() && seat.isTaken() && watching.isAnswering();

  /** How many of our own commands are about to end the page. */
  let endings = 0;

  const endingPage = async (end: () => Promise<void>) => {
    endings += 1;

    try {
      await end();
    } finally {
      endings -= 1;
    }
  };

  const closeAtOnce = () =>
    unlessClosed(async () => {
      if (isPageAnswering()) {
        await letPagesFinish([window.page]);
      }

      // A page that fails to load at that moment swallows the command.
      do {
        await devTools.send("Target.closeTarget", { targetId });
      } while (!(await isClosedSoon()));
    });

  const close = () => endingPage(closeAtOnce);

  const closeForUser = async () => {
    if (await mayClose([window])) {
      await close();
    }
  };

  // A page that has something to lose holds up who closes it by the window's frame.
  page.on("Page.javascriptDialogOpening", async ({ type }) => {
    if (type !== "beforeunload") {
      return;
    }

    const isMeant = endings > 0 || isEnding();
    await unlessClosed(() => page.send("Page.handleJavaScriptDialog", { accept: isMeant }));

    if (!isMeant) {
      await closeForUser();
    }
  });

  const window: DesktopWindow = {
    on,
    layout: layout.current,
    page: seat.page,

    isAnswering: isPageAnswering,

    loaded,
    load: (address) => endingPage(() => load(new URL(address, origin).href)),
    reload: () => endingPage(reload),
    address,

    show: () =>
      unlessClosed(async () => {
        await layout.show();
        await focus();
      }),
    showInBackground: () => unlessClosed(layout.show),
    focus: () => unlessClosed(focus),
    setBounds: (bounds) => unlessClosed(() => layout.setBounds(bounds)),
    setState: (state) => unlessClosed(() => layout.setState(state)),
    setNormalBounds: layout.setNormalBounds,
    runRole: (role) =>
      unlessClosed(() => runRole(role, { page, layout, focus, close: closeForUser, quit })),
    close,
    pathOfShownFile: (eventName) => pathOfShownFile(page, targetId, eventName),
    command: page.send,
    endProcess: async () => {
      // The command itself is never answered: who should answer is what ends.
      page.send("Page.crash").catch(() => {});
    },
  };

  const { key, release } = connections.admit(window, seat.take);
  on("close", release);
  on("documentReady", () => {
    const event = `new CustomEvent("${pageKeyEvent}", { detail: "${key}" })`;
    // Pages made of scripts can have our origin, but not an address of our server.
    const isOurs = `location.href.startsWith("${origin}/")`;
    // A document that has gone meanwhile needs no key.
    evaluate(`${isOurs} && dispatchEvent(${event})`).catch(() => {});
  });

  return {
    window,
    followLoads: follow,
    unlessClosed,
    end,
    takePageState: ({ title, isFocused }) => {
      const wasMinimized = layout.current().state === "minimized";
      layout.update({ title: title || ownTitle, isFocused });
      void unlessClosed(async () => {
        await layout.follow();

        if (wasMinimized && layout.current().state !== "minimized") {
          // With some window managers, the browser forgets to give the page the keyboard back.
          await focus();
        }
      });
    },
  };
};
