import type { Release } from "../../events.ts";
import { isPressed } from "../../menus/accelerator.ts";
import { onUnhandled } from "./unhandled.ts";

const digits = [..."123456789"];

/** Tabs, the address bar, history, bookmarks, printing and the like: an application has none of them. */
const browserKeys = [
  ...[..."TNWPSOUHJDLFGREK"].map((letter) => `Ctrl+${letter}`),
  ...[..."TNWPOHJDGRABCMQ"].map((letter) => `Ctrl+Shift+${letter}`),
  ...[..."DEF"].map((letter) => `Alt+${letter}`),
  ...digits.flatMap((digit) => [`Ctrl+${digit}`, `Alt+${digit}`]),
  ...["F1", "F3", "F5", "F6", "F7"].flatMap((key) => [key, `Shift+${key}`, `Ctrl+${key}`]),
  // Shift+F10 opens the menu of what has the focus.
  "F10",
  "Ctrl+F10",
  ...["Tab", "PageUp", "PageDown"].flatMap((key) => [`Ctrl+${key}`, `Ctrl+Shift+${key}`]),
  ...["Left", "Right", "Home"].map((key) => `Alt+${key}`),
  ...["Ctrl+F4", "Ctrl+Shift+Delete", "Shift+Esc"],
];

/** Keeps the browser's own shortcuts from it. Those for editing, zoom, full screen and its developer tools stay. */
export const keepBrowserKeys = (): Release =>
  onUnhandled("keydown", (event) => {
    if (browserKeys.some((keys) => isPressed(keys, event))) {
      event.preventDefault();
    }
  });
