/*
 * Joins one browser target, its placement and its connected page into a window that the rest of
 * main can use. Events of the browser and messages of the page flow into `update`, which replaces
 * the layout and emits what differs. Until `show`, changes to bounds and state just edit the
 * planned layout; afterwards they go to the placement and are read back. The caller seats each
 * page that connects and calls the returned function when it has gone. When the target is
 * destroyed, the shared subscriptions are released and `close` is emitted.
 */
import { type PageState, pageStateMessage } from "../../connection/page-state.ts";
import type { Peer } from "../../connection/peer.ts";
import type { Release, Services } from "../../connection/services.ts";
import type { Bounds, MenuRole, WindowState } from "../../contracts.ts";
import type { DevTools } from "../browser/devtools.ts";
import { createEvents, type Events } from "../events.ts";
import { createPlacement } from "./placement.ts";
import { isEditingOrZoomRole, pressRole } from "./run-role.ts";
import { watchAnswering } from "./watch-answering.ts";

export type WindowOptions = {
  readonly bounds: Bounds;
  readonly state?: WindowState;
  readonly minimumSize?: { readonly width: number; readonly height: number };
  /** A window that is not resizable keeps the size it is given. */
  readonly isResizable?: boolean;
};

/**
 * A snapshot that is replaced, not changed, with each update. `bounds` and `normalBounds` part
 * ways while the window is maximised, minimised or fullscreen.
 */
export type WindowLayout = {
  readonly title: string;
  readonly bounds: Bounds;
  /** Where the window returns to from another state. */
  readonly normalBounds: Bounds;
  readonly state: WindowState;
  readonly isFocused: boolean;
  readonly zoomFactor: number;
};

export type WindowEvents = {
  readonly focus: undefined;
  readonly blur: undefined;
  readonly move: Bounds;
  readonly resize: Bounds;
  readonly state: WindowState;
  readonly title: string;
  readonly zoom: number;
  readonly close: undefined;
  /** The document stands; its scripts may still be at work. */
  readonly documentReady: undefined;
  readonly loadFailed: { readonly address: string };
  /** Its page can speak with us from now on, until the page has gone. */
  readonly pageConnected: Peer;
  readonly pageGone: Peer;
  readonly processGone: { readonly reason: string; readonly exitCode: number };
  /** Told again while it lasts, with the time since it was last told. */
  readonly notAnswering: { readonly milliseconds: number };
  readonly answering: undefined;
};

/** One window of the application. It is hidden until it is shown. */
export type DesktopWindow = {
  readonly on: Events<WindowEvents>["on"];
  readonly layout: () => WindowLayout;
  /** The page that the window shows now. Without one, messages are lost and requests fail. */
  readonly page: Peer;

  /** Shows a page of our own, given its path and query. Settles when it has loaded. */
  readonly load: (address: string) => Promise<void>;
  readonly reload: () => Promise<void>;

  readonly show: () => Promise<void>;
  readonly focus: () => Promise<void>;
  readonly setBounds: (bounds: Partial<Bounds>) => Promise<void>;
  readonly setState: (state: WindowState) => Promise<void>;
  readonly setTitle: (title: string) => Promise<void>;
  /** The image as a data address. */
  readonly setIcon: (image: string) => Promise<void>;
  readonly runRole: (role: MenuRole) => Promise<void>;
  readonly close: () => Promise<void>;
  /** Ends the page's process, also one that no longer answers. */
  readonly endProcess: () => Promise<void>;
};

/**
 * Being async, it rejects instead of throwing at once, so callers handle a missing page like any
 * failed request.
 */
const noPage = async (): Promise<never> => {
  throw new Error("The window shows no page that could answer");
};

/**
 * The size a window may have. With a minimum of 400 by 300, a window of 350 by 500 becomes 400 by
 * 500. One that is not resizable gets its given size back, and the minimum plays no part.
 */
const sizeWithin = (
  { width, height }: Bounds,
  { isResizable = true, minimumSize, bounds: given }: WindowOptions,
) => ({
  width: isResizable ? Math.max(width, minimumSize?.width ?? 0) : given.width,
  height: isResizable ? Math.max(height, minimumSize?.height ?? 0) : given.height,
});

export const createWindow = (
  options: WindowOptions,
  context: {
    readonly devTools: DevTools;
    readonly page: DevTools;
    readonly targetId: string;
    readonly windowId: number;
    readonly origin: string;
    readonly services: Services<DesktopWindow>;
    readonly quit: () => void;
  },
): { readonly window: DesktopWindow; readonly seatPage: (peer: Peer) => () => void } => {
  const { devTools, page, targetId, windowId, origin, services, quit } = context;
  const { on, emit } = createEvents<WindowEvents>();
  const placement = createPlacement(devTools, windowId);
  // Subscriptions to the services and the browser connection, which also carry news of other
  // windows; they are dropped when the target is destroyed.
  const releases: Release[] = [];

  let peer: Peer | undefined;
  // Decides whether `layout` is a plan still to be applied or a record of where the window stands.
  let isShown = false;
  // Does nothing at first, so that it can be called before any document has been watched.
  let stopWatching = () => {};
  let layout: WindowLayout = {
    title: "",
    bounds: options.bounds,
    normalBounds: options.bounds,
    state: options.state ?? "normal",
    isFocused: false,
    zoomFactor: 1,
  };

  // Compares field by field, since each kind of change has its own event: going from x 10 to x 20
  // at the same size emits `move` and no `resize`. The new layout is in place before the first
  // event, so listeners that read it see all changes together.
  const update = (changes: Partial<WindowLayout>) => {
    const before = layout;
    layout = { ...layout, ...changes };
    const { bounds, state, title, zoomFactor, isFocused } = layout;

    if (before.bounds.x !== bounds.x || before.bounds.y !== bounds.y) {
      emit("move", bounds);
    }
    if (before.bounds.width !== bounds.width || before.bounds.height !== bounds.height) {
      emit("resize", bounds);
    }
    if (before.state !== state) {
      emit("state", state);
    }
    if (before.title !== title) {
      emit("title", title);
    }
    if (before.zoomFactor !== zoomFactor) {
      emit("zoom", zoomFactor);
    }
    if (before.isFocused !== isFocused) {
      emit(isFocused ? "focus" : "blur", undefined);
    }
  };

  /** Takes over where the window stands now, and puts it right where the user made it too small. */
  const readPlacement = async () => {
    const { bounds, state } = await placement.read();

    // The real place of a window not yet shown must not overwrite the planned one.
    if (!isShown) {
      return;
    }

    // Bounds of a maximised, minimised or fullscreen window are no place to return to, so
    // `normalBounds` keeps its last value then.
    update({ bounds, state, ...(state === "normal" ? { normalBounds: bounds } : {}) });
    const allowed = sizeWithin(bounds, options);

    if (
      state === "normal" &&
      (allowed.width !== bounds.width || allowed.height !== bounds.height)
    ) {
      await placement.setBounds(allowed);
    }
  };

  // Runs a navigation and settles with its outcome: the load event resolves it; a failed load, a
  // closed window or a failed command rejects it. Whichever comes first counts, as a promise
  // settles once.
  const startLoad = async (start: () => Promise<unknown>) => {
    const settled: Release[] = [];

    try {
      await new Promise<void>((resolve, reject) => {
        // Listening begins before the navigation does, or a quick load could finish unheard and
        // leave the promise open.
        settled.push(
          page.on("Page.loadEventFired", () => resolve()),
          on("loadFailed", ({ address }) => reject(new Error(`Failed to load ${address}`))),
          on("close", () => reject(new Error("The window was closed while it loaded"))),
        );
        start().catch(reject);
      });
    } finally {
      // Runs on success and failure alike, so that listeners do not pile up with each load.
      for (const release of settled) {
        release();
      }
    }
  };

  page.on("Page.frameNavigated", ({ frame }) => {
    // A frame with a parent is embedded in the page, and its failure is not the window's. The
    // unreachable address is set when the browser shows its error page instead; `startLoad`
    // rejects on the event emitted here.
    if (!frame.parentId && frame.unreachableUrl) {
      emit("loadFailed", { address: frame.unreachableUrl });
    }
  });

  page.on("Page.domContentEventFired", () => {
    // Each new document gets a fresh watch. The former one must stop first, or two timers would
    // question the same page.
    stopWatching();
    stopWatching = watchAnswering(page, {
      notAnswering: (milliseconds) => emit("notAnswering", { milliseconds }),
      answering: () => emit("answering", undefined),
    });
    emit("documentReady", undefined);
  });

  releases.push(
    services.onMessage(pageStateMessage, (message, sender) => {
      // Messages of other windows arrive here as well; the sender is this very object for our own
      // page. `window` is declared further down, so this must not run before `createWindow` has
      // got there.
      if (sender === window) {
        const { isFocused, zoomFactor } = message as PageState;
        update({ isFocused, zoomFactor });
        // A window that closes meanwhile has no placement any more.
        readPlacement().catch(() => {});
      }
    }),
    devTools.on("Target.targetInfoChanged", ({ targetInfo }) => {
      // The browser connection tells of all its targets, so each of these handlers first compares
      // the id.
      if (targetInfo.targetId === targetId) {
        update({ title: targetInfo.title });
      }
    }),
    devTools.on("Target.targetCrashed", ({ targetId: crashed, status, errorCode }) => {
      if (crashed === targetId) {
        // A crashed process cannot answer, and without this the watch would go on to report it as
        // hanging.
        stopWatching();
        emit("processGone", { reason: status, exitCode: errorCode });
      }
    }),
    devTools.on("Target.targetDestroyed", ({ targetId: destroyed }) => {
      if (destroyed === targetId) {
        stopWatching();
        // Releasing comes before `close` is emitted, so listeners of that event find the window
        // already cut off from further messages.
        for (const release of releases) {
          release();
        }
        emit("close", undefined);
      }
    }),
  );

  const evaluate = async (expression: string) => {
    await page.send("Runtime.evaluate", { expression });
  };

  // Reads the placement back after the change, because the window manager may not have done what
  // was asked. Before the window is shown, the state is kept for `show` to apply.
  const setState = async (state: WindowState) => {
    if (isShown) {
      await placement.setState(state);
      await readPlacement();
    } else {
      update({ state });
    }
  };

  const focus = async () => {
    // A minimised window has to be restored before it is brought to the front.
    if (layout.state === "minimized") {
      await setState("normal");
    }
    await page.send("Page.bringToFront");
  };

  // Asks the browser to close the target. The `close` event follows when the target is reported
  // destroyed, not when this settles.
  const close = async () => {
    await devTools.send("Target.closeTarget", { targetId });
  };

  // Picking the same role twice ends in the normal state, whatever state came before the first
  // time.
  const toggle = (state: WindowState) => setState(layout.state === state ? "normal" : state);

  const window: DesktopWindow = {
    on,
    layout: () => layout,
    page: {
      send: (name, message) => peer?.send(name, message),
      request: (name, request) => (peer ? peer.request(name, request) : noPage()),
      // Without a page, the call itself succeeds and the failure comes when the caller asks for
      // the first item.
      stream: (name, request) =>
        peer ? peer.stream(name, request) : { [Symbol.asyncIterator]: () => ({ next: noPage }) },
    },

    load: (address) =>
      startLoad(async () => {
        const url = `${origin}${address}`;
        const { errorText } = await page.send("Page.navigate", { url });

        // A navigation that fails may still be answered normally, with the reason in this field;
        // throwing hands it to `startLoad`, which rejects.
        if (errorText) {
          throw new Error(`Failed to load ${url}: ${errorText}`);
        }
      }),
    reload: () => startLoad(() => page.send("Page.reload")),

    show: async () => {
      if (!isShown) {
        // Taken once at the start, so that both steps below apply the same plan.
        const { normalBounds, state } = layout;
        // Setting bounds brings the window into its normal state, so the state has to come second
        // or it would be lost.
        await placement.setBounds(normalBounds);
        await placement.setState(state);
        // Must be set before the read below, which otherwise leaves the layout as it is.
        isShown = true;
        await readPlacement();
      }
      await focus();
    },
    focus,
    setBounds: async (bounds) => {
      if (isShown) {
        await placement.setBounds(bounds);
        await readPlacement();
      } else {
        // A partial change keeps the other planned values: giving just a width leaves position and
        // height. The plan goes back to the normal state, as setting bounds does for a shown
        // window.
        const normalBounds = { ...layout.normalBounds, ...bounds };
        update({ bounds: normalBounds, normalBounds, state: "normal" });
      }
    },
    setState,
    // `JSON.stringify` makes a quoted literal, so quotes and line breaks in the title do not break
    // the script. The layout takes the title over when the browser reports the target's new one.
    setTitle: (title) => evaluate(`document.title = ${JSON.stringify(title)}`),
    // Reuses the icon link of the document if there is one, and otherwise adds one. It belongs to
    // the current document, so the next one starts without it.
    setIcon: (image) =>
      evaluate(`{
        const icon = document.querySelector("link[rel=icon]") ?? document.head.appendChild(document.createElement("link"));
        icon.rel = "icon";
        icon.href = ${JSON.stringify(image)};
      }`),
    runRole: async (role) => {
      // These roles act inside the page; those left for the switch act on the window or the
      // application.
      if (isEditingOrZoomRole(role)) {
        return pressRole(page, role);
      }

      switch (role) {
        case "minimize":
          return setState("minimized");
        case "zoom":
          return toggle("maximized");
        case "togglefullscreen":
          return toggle("fullscreen");
        case "front":
          return focus();
        case "close":
          return close();
        case "quit":
          return quit();
      }
    },
    close,
    // Settles without waiting for the process to end; `processGone` is emitted once the browser
    // reports the crash.
    endProcess: async () => {
      // The command is never answered: the process that should answer is the one that ends.
      page.send("Page.crash").catch(() => {});
    },
  };

  return {
    window,
    // Makes this the page that messages and requests reach, and returns what to call when it has
    // gone.
    seatPage: (connected) => {
      peer = connected;
      emit("pageConnected", connected);

      return () => {
        // The next page may be seated before the former one is released. If A is followed by B and
        // A goes afterwards, B stays seated, while `pageGone` is still emitted for A.
        if (peer === connected) {
          peer = undefined;
        }
        emit("pageGone", connected);
      };
    },
  };
};
