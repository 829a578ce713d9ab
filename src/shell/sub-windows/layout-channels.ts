/*
 * Defines what passes between main and the windows so that any of them can see and arrange all
 * windows. Windows and displays each have a computed channel, which follows changes, and a request
 * channel, which answers once. The remaining channels carry orders to main, which name their
 * window by id.
 */
import { getComputedChannel, getRequestChannel } from "#core/messaging/contracts.ts";
import type { Bounds, Display, WindowState } from "#desktop/contracts.ts";
import type { WindowId } from "#shell/window-messaging/contracts.ts";
import type { WindowPlacement } from "#shell/windows/contracts.ts";
import type { WindowArrangement } from "./layouts/contracts.ts";

/** An open window as main lists it: the application window first, then the sub-windows as they opened. */
export type ListedWindow = {
  readonly window: WindowId;
  readonly title: string;
  readonly bounds: Bounds;
  readonly normalBounds: Bounds;
  readonly state: WindowState;
  readonly isFocused: boolean;
  /**
   * Derived from the bounds and the known displays, and undefined when no display is found for
   * them.
   */
  readonly displayId: number | undefined;
  readonly isResizable: boolean;
  readonly minimumSize: { readonly width: number; readonly height: number };
};

export const windowLayoutsChannel = getComputedChannel<readonly ListedWindow[]>("window-layouts");
export const windowLayoutsNowChannel = getRequestChannel<void, readonly ListedWindow[]>(
  "window-layouts-now",
);

export const displaysChannel = getComputedChannel<readonly Display[]>("displays");
export const displaysNowChannel = getRequestChannel<void, readonly Display[]>("displays-now");

/**
 * One request carries many windows, and the bounds of each may be partial.
 */
export const setWindowBoundsChannel = getRequestChannel<WindowArrangement>("set-window-bounds");

export const placeWindowChannel = getRequestChannel<{
  readonly window: WindowId;
  readonly placement: WindowPlacement;
}>("place-window");

export const setWindowStateChannel = getRequestChannel<{
  readonly window: WindowId;
  readonly state: WindowState;
}>("set-window-state");

export const focusWindowChannel = getRequestChannel<WindowId>("focus-window");
