/*
 * Puts an item into the application menu whose click or F6 sends a message over a channel, and
 * leaves the moving of the focus to whoever listens there.
 */
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import { getMenuItemInjectable } from "#shell/application-menu/contracts.ts";
import { moveToNextPartChannel } from "../contracts.ts";

export const moveToNextPartMenuItemInjectable = getMenuItemInjectable(
  "move-to-next-part-menu-item",
  (di) => ({
    kind: "clickable-menu-item",
    id: "move-to-next-part",
    parentId: "window",
    orderNumber: 25,
    label: "Go to Next Part",
    keyboardShortcut: "F6",
    onClick: () => di.inject(sendMessageToChannelInjectionToken)(moveToNextPartChannel),
  }),
);
