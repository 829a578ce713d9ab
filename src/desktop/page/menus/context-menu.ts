import type { Peer } from "../../connection/peer.ts";
import type { Services } from "../../connection/services.ts";
import type { Release } from "../../events.ts";
import { setAcceleratorsName, textMenuWantedName } from "../../menus/shown-menu.ts";
import { findText } from "./text-under-pointer.ts";
import { onUnhandled } from "./unhandled.ts";

/**
 * Asks main for the menu of the text that the user clicks. That of the browser is about pages and the web, and
 * never shows.
 */
export const serveContextMenu = (services: Services<Peer>): readonly Release[] => {
  let main: Peer | undefined;

  return [
    // Main tells it to each page as soon as it can.
    services.onMessage(setAcceleratorsName, (_, sender) => {
      main = sender;
    }),
    onUnhandled("contextmenu", (event) => {
      event.preventDefault();
      const text = findText(event);

      if (text) {
        main?.send(textMenuWantedName, text);
      }
    }),
  ];
};
