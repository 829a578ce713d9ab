/*
 * Answers main's requests for a menu by drawing it; the reply is the key of the picked entry, or
 * undefined if the menu closes without one. A request without a place of its own gets the last
 * pointer position, which the window listeners keep up to date until release.
 */
import type { Peer } from "../../connection/peer.ts";
import type { Services } from "../../connection/services.ts";
import type { Release } from "../../events.ts";
import { type Point, type ShownMenu, showMenuName } from "../../menus/shown-menu.ts";
import { drawMenu } from "./menu.ts";

/** Shows main's menus, where the pointer last was unless told otherwise. */
export const serveMenus = (services: Services<Peer>): readonly Release[] => {
  const listening = new AbortController();
  let pointer: Point = { x: 0, y: 0 };

  // Listening in the capture phase notes the position before listeners further in can stop the
  // event.
  for (const type of ["pointermove", "pointerdown", "contextmenu"] as const) {
    window.addEventListener(
      type,
      ({ clientX, clientY }) => {
        pointer = { x: clientX, y: clientY };
      },
      { capture: true, signal: listening.signal },
    );
  }

  return [
    services.onRequest(showMenuName, (request) => {
      const { entries, at = pointer } = request as ShownMenu;

      return drawMenu(entries, at);
    }),
    () => listening.abort(),
  ];
};
