/*
 * Carries out a menu role on one window. Editing, zoom and developer tools roles become key events
 * sent to the page, and history roles become a script run in it. State roles go through the
 * window's layout, so that its record of the state stays right. The rest is handed to the
 * functions that the caller gives.
 */
import type { Protocol } from "devtools-protocol";
import type { MenuRole, WindowState } from "../../contracts.ts";
import type { DevTools } from "../browser/devtools.ts";
import type { createWindowLayout } from "./window-layout.ts";

type Key = Partial<Protocol.Input.DispatchKeyEventRequest>;

/**
 * Sends the press and the release one after the other with the same fields, so that the key does
 * not stay down.
 */
const press = async (page: DevTools, key: Key) => {
  await page.send("Input.dispatchKeyEvent", { type: "rawKeyDown", ...key });
  await page.send("Input.dispatchKeyEvent", { type: "keyUp", ...key });
};

/** A key on which the browser itself acts. */
const browserKey = (code: number, modifiers = 0): Key => ({
  modifiers,
  windowsVirtualKeyCode: code,
  nativeVirtualKeyCode: code,
});

/**
 * The protocol's modifiers are bits that can be added up; this one is Ctrl.
 */
const control = 2;

/** Does in a window what the user picks from a menu. */
export const runRole = async (
  role: MenuRole,
  window: {
    readonly page: DevTools;
    readonly layout: ReturnType<typeof createWindowLayout>;
    readonly focus: () => Promise<void>;
    readonly close: () => Promise<void>;
    readonly quit: () => void;
  },
): Promise<unknown> => {
  const { page, layout, focus, close, quit } = window;
  // Leaving a state is not the same as asking for "normal": a window that was maximised before it
  // went fullscreen may come back maximised.
  const toggle = (state: WindowState) =>
    layout.current().state === state ? layout.leave(state) : layout.setState(state);

  switch (role) {
    case "undo":
    case "redo":
    case "cut":
    case "copy":
    case "paste":
    case "selectAll":
      // The browser runs the editing command named here with the key event, so no key code is
      // needed.
      return press(page, { commands: [role] });
    case "zoomIn":
      return press(page, browserKey(187, control));
    case "zoomOut":
      return press(page, browserKey(189, control));
    case "resetZoom":
      return press(page, browserKey(48, control));
    case "toggleDevTools":
      return press(page, browserKey(123));
    case "minimize":
      return layout.setState("minimized");
    case "zoom":
      return toggle("maximized");
    case "togglefullscreen":
      return toggle("fullscreen");
    case "back":
    case "forward":
      return page.send("Runtime.evaluate", { expression: `history.${role}()` });
    case "front":
      return focus();
    case "close":
      return close();
    case "quit":
      return quit();
  }
};
