/*
 * Moves open windows and works out where a new one should appear near the pointer. Both ask the
 * desktop for its displays anew on each call, so a display that was plugged in or removed is taken
 * into account.
 */
import { getInjectable, make } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { findDisplay, fitInto } from "#desktop/displays.ts";
import type { DesktopWindow } from "#desktop/main/windows/desktop-window.ts";
import type { WindowPlacement } from "../contracts.ts";
import { windowPositionAtCursorInjectable } from "./contracts.ts";
import { resolvePlacement } from "./placing.ts";

/** Puts an open window elsewhere. */
export const placeWindowInjectable = make(
  "place-window",
  (di) => async (window: DesktopWindow, placement: WindowPlacement) => {
    const displays = await di.inject(desktopInjectionToken).windows.displays();
    const { bounds, normalBounds, state } = window.layout();
    const wanted = placement.state ?? "normal";
    // Starts from the normal bounds, since those of a maximised window are the size of its
    // display.
    const target = resolvePlacement(placement, normalBounds, displays);

    // Setting bounds and state again would change nothing to be seen here, so only the place it
    // returns to is renewed.
    if (
      wanted !== "normal" &&
      wanted === state &&
      findDisplay(bounds, displays) === target.display
    ) {
      // It fills that display already.
      window.setNormalBounds(target.bounds);
      return;
    }

    // The bounds go first, so that the window already lies on the wanted display when it is
    // maximised or made full screen.
    await window.setBounds(target.bounds);
    await window.setState(wanted);
  },
);

/** Lets the pointer lie on the window's title bar. */
const distanceFromTop = 16;

export const windowPositionAtCursor = getInjectable({
  id: "window-position-at-cursor",
  injectionToken: windowPositionAtCursorInjectable,
  instantiate:
    (di) =>
    async ({ width, height }) => {
      const { windows } = di.inject(desktopInjectionToken);
      const [pointer, displays] = await Promise.all([windows.pointer(), windows.displays()]);
      // Centred under the pointer: at 500, 300 a window 600 wide goes to x 200 and y 284. Without
      // a pointer no position is asked for.
      const wanted = {
        width,
        height,
        ...(pointer && { x: pointer.x - width / 2, y: pointer.y - distanceFromTop }),
      };
      // The pointer counts as a rectangle of one pixel, as displays are looked up by bounds.
      const display = findDisplay({ width: 1, height: 1, ...pointer }, displays);
      const { x, y } = display ? fitInto(display, wanted) : { x: 0, y: 0 };

      return { x, y };
    },
});
