/*
 * Carries out the window buttons and the application menu for pages, which ask for both over
 * message channels. A button's action is turned into a menu role and run on the desktop's current
 * window, and the menu pops up on that same window. Each handler is wrapped under a label of its
 * own by the orphan-promise helper, and with no current window each does nothing.
 */
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { getMessageChannelListenerInjectable } from "#core/messaging/contracts.ts";
import type { MenuRole } from "#desktop/contracts.ts";
import {
  openAppMenuAsContextMenuChannel,
  type WindowAction,
  windowActionChannel,
} from "../contracts.ts";

/**
 * Typed over WindowAction, so a new action fails to compile until it is given a role here.
 */
const roles: Readonly<Record<WindowAction, MenuRole>> = {
  "go-back": "back",
  "go-forward": "forward",
  minimize: "minimize",
  "toggle-maximize": "zoom",
  close: "close",
};

export const windowActionChannelHandlerInjectable = getMessageChannelListenerInjectable({
  id: "window-controls",
  channel: windowActionChannel,
  getHandler: (di) =>
    di.inject(withOrphanPromiseForInjectionToken)("window-action")(async (action: WindowAction) => {
      const role = roles[action];

      // The type holds only at compile time. An action that arrives by message and isn't in the
      // table gives undefined here, and is rejected by name.
      if (!role) {
        throw new Error(`Attemped window action ${action} is unknown`);
      }

      await di.inject(desktopInjectionToken).windows.current()?.runRole(role);
    }),
});

/** Below the button that it belongs to. */
const placeOfMenu = { x: 20, y: 20 };

export const openAppMenuAsContextMenuInjectable = make(
  "open-app-menu-as-context-menu",
  (di) => async () => {
    const { windows, menu } = di.inject(desktopInjectionToken);
    const window = windows.current();

    if (window) {
      await menu.popUp(window, placeOfMenu);
    }
  },
);

export const openAppMenuAsContextMenuChannelHandlerInjectable = getMessageChannelListenerInjectable(
  {
    id: "window-controls",
    channel: openAppMenuAsContextMenuChannel,
    getHandler: (di) =>
      di.inject(withOrphanPromiseForInjectionToken)("open-app-menu-as-context-menu")(
        di.inject(openAppMenuAsContextMenuInjectable),
      ),
  },
);
