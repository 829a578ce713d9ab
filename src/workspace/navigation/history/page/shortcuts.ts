/*
 * Declares four ways to step through the navigation history, two by keyboard and two by mouse
 * button. They share one factory, which pairs a binding with a call to the going back or forward
 * that it was given.
 */
import { getInjectable } from "#core/container/injectable.ts";
import {
  type BindingDescription,
  getBindingInjectionToken,
  keyboardMouseShortcutInjectionToken,
} from "#ui/components/shortcuts/contracts.ts";
import { type GoingOrigin, goBackInjectionToken, goForwardInjectionToken } from "../contracts.ts";

/**
 * The origin is fixed for each shortcut and handed on with each press, so whoever goes back or
 * forward can tell keyboard from mouse.
 */
const getShortcut = (
  id: string,
  direction: typeof goBackInjectionToken,
  origin: GoingOrigin,
  description: BindingDescription,
) =>
  getInjectable({
    id,
    injectionToken: keyboardMouseShortcutInjectionToken,
    instantiate: (di) => ({
      binding: di.inject(getBindingInjectionToken)(description),
      // The action is injected at the press, not when the shortcut is set up.
      invoke: () => di.inject(direction)(origin),
    }),
  });

export const goBackKeyboardShortcutInjectable = getShortcut(
  "go-back-keyboard-shortcut",
  goBackInjectionToken,
  "keyboard-shortcut",
  {
    // With Shift it is forward.
    darwin: { control: true, shift: false, code: "Minus" },
    linuxOrWindows: { alt: true, code: "ArrowLeft" },
  },
);

/**
 * On macOS this differs from going back by Shift alone, so both have to state it.
 */
export const goForwardKeyboardShortcutInjectable = getShortcut(
  "go-forward-keyboard-shortcut",
  goForwardInjectionToken,
  "keyboard-shortcut",
  {
    darwin: { control: true, shift: true, code: "Minus" },
    linuxOrWindows: { alt: true, code: "ArrowRight" },
  },
);

export const goBackMouseKeyboardShortcutInjectable = getShortcut(
  "go-back-mouse-keyboard-shortcut",
  goBackInjectionToken,
  "mouse-shortcut",
  { mouse: "MouseBack" },
);

export const goForwardMouseKeyboardShortcutInjectable = getShortcut(
  "go-forward-mouse-keyboard-shortcut",
  goForwardInjectionToken,
  "mouse-shortcut",
  { mouse: "MouseForward" },
);
