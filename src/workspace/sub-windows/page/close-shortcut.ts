/*
 * Adds a shortcut that dismisses the sub-window it is pressed in: Command+W on macOS, Ctrl+W on
 * Linux and Windows. The tag keeps it out of the application window.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { subWindowOnly } from "#core/container/window-only.ts";
import { dismissSubWindowInjectionToken, toSubWindow } from "#shell/sub-windows/contracts.ts";
import { subWindowRefInjectionToken } from "#shell/window-messaging/contracts.ts";
import {
  getBindingInjectionToken,
  keyboardMouseShortcutInjectionToken,
} from "#ui/components/shortcuts/contracts.ts";

/** A sub-window is like a tab, which these keys close in the application window. */
export const closeSubWindowShortcutInjectable = getInjectable({
  id: "close-sub-window-shortcut",
  injectionToken: keyboardMouseShortcutInjectionToken,
  tags: [subWindowOnly],
  instantiate: (di) => ({
    binding: di.inject(getBindingInjectionToken)({
      darwin: { command: true, shift: false, code: "KeyW" },
      linuxOrWindows: { ctrl: true, shift: false, alt: false, code: "KeyW" },
    }),
    // The window's own ref is looked up when the keys are pressed, and turned into the form that
    // dismissing takes.
    invoke: () =>
      di.inject(dismissSubWindowInjectionToken)(toSubWindow(di.inject(subWindowRefInjectionToken))),
  }),
});
