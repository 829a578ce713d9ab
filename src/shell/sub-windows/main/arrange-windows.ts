/*
 * Answers in main the requests to list, place, resize, focus and change the state of windows. One
 * function turns the application window and the open sub-windows into a plain list, which serves
 * both the channel that follows changes and the one that answers once. The orders all look up
 * their window by id through `findWindowInjectable`, so the application window and sub-windows are
 * treated alike, and an order for a window that isn't open does nothing.
 */
import { computed } from "mobx";
import { getComputedChannelObserverInjectable } from "#core/computed-channels/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import type { Display } from "#desktop/contracts.ts";
import { findDisplay } from "#desktop/displays.ts";
import {
  applicationWindowId,
  isApplicationWindow,
  type WindowId,
} from "#shell/window-messaging/contracts.ts";
import {
  applicationWindowInjectionToken,
  displaysInjectionToken,
} from "#shell/windows/main/contracts.ts";
import { toSubWindow, toSubWindowRef } from "../contracts.ts";
import {
  displaysChannel,
  displaysNowChannel,
  focusWindowChannel,
  type ListedWindow,
  placeWindowChannel,
  setWindowBoundsChannel,
  setWindowStateChannel,
  windowLayoutsChannel,
  windowLayoutsNowChannel,
} from "../layout-channels.ts";
import { findSubWindowInjectable, openSubWindowsInjectable } from "./open-sub-windows.ts";

export const listWindowsInjectable = make("list-windows", (di) => {
  const applicationWindow = di.inject(applicationWindowInjectionToken);
  const subWindows = di.inject(openSubWindowsInjectable);

  // Takes the displays as an argument, so that a caller can pass either the observed ones or
  // freshly requested ones.
  return (displays: readonly Display[]): readonly ListedWindow[] =>
    [
      { id: applicationWindowId as WindowId, window: applicationWindow },
      ...subWindows.values().map(({ request, window }) => ({ id: toSubWindow(request), window })),
    ].flatMap(({ id, window }) => {
      // Reading the layout and the sub-windows here, at call time, is what lets a computed that
      // calls this function follow them.
      const layout = window.layout.get();

      // A window without a layout is left out, and `flatMap` drops the empty array. With the
      // application window and two sub-windows, one of them without a layout, the list has two
      // entries, still in order.
      if (!layout) {
        return [];
      }

      const { title, bounds, normalBounds, state, isFocused, isResizable, minimumSize } = layout;

      return {
        window: id,
        title,
        bounds,
        normalBounds,
        state,
        isFocused,
        displayId: findDisplay(bounds, displays)?.id,
        isResizable,
        minimumSize,
      };
    });
});

export const windowLayoutsObserverInjectable = getComputedChannelObserverInjectable(
  windowLayoutsChannel,
  (di) => {
    const list = di.inject(listWindowsInjectable);
    const displays = di.inject(displaysInjectionToken);

    // The displays are read inside the computed too, so a change of displays gives a new list even
    // when no window has moved, as `displayId` depends on both.
    return computed(() => list(displays.get()));
  },
);

export const windowLayoutsNowListenerInjectable = getRequestChannelListenerInjectable({
  channel: windowLayoutsNowChannel,
  getHandler: (di) => {
    const list = di.inject(listWindowsInjectable);
    const { windows } = di.inject(desktopInjectionToken);

    // Asks the desktop for the displays at the time of the request instead of reading the observed
    // ones. The windows are read after the await, so the list holds their layouts as of then.
    return async () => list(await windows.displays());
  },
});

export const displaysObserverInjectable = getComputedChannelObserverInjectable(
  displaysChannel,
  (di) => di.inject(displaysInjectionToken),
);

export const displaysNowListenerInjectable = getRequestChannelListenerInjectable({
  channel: displaysNowChannel,
  getHandler: (di) => di.inject(desktopInjectionToken).windows.displays,
});

/** Nothing for a window that is not open. */
export const findWindowInjectable = make("find-window", (di) => {
  const applicationWindow = di.inject(applicationWindowInjectionToken);
  const findSubWindow = di.inject(findSubWindowInjectable);

  // The application window must be told apart first, since only the ids of sub-windows are turned
  // into a reference and looked up among the open ones.
  return (id: WindowId) =>
    isApplicationWindow(id) ? applicationWindow : findSubWindow(toSubWindowRef(id))?.window;
});

export const setWindowBoundsListenerInjectable = getRequestChannelListenerInjectable({
  channel: setWindowBoundsChannel,
  getHandler: (di) => {
    const find = di.inject(findWindowInjectable);

    return async (arrangement) => {
      // All windows are set at the same time, without an order among them, and the request
      // resolves once all are done. For a window that isn't open the entry is undefined, which
      // `Promise.all` accepts, so the others are still arranged. If one fails, the request fails,
      // though the rest have been started.
      await Promise.all(arrangement.map(({ window, bounds }) => find(window)?.setBounds(bounds)));
    };
  },
});

export const placeWindowListenerInjectable = getRequestChannelListenerInjectable({
  channel: placeWindowChannel,
  getHandler: (di) => {
    const find = di.inject(findWindowInjectable);

    // The result is returned so that a failure to place the window reaches the listener instead of
    // being lost.
    return ({ window, placement }) => find(window)?.place(placement);
  },
});

export const setWindowStateListenerInjectable = getRequestChannelListenerInjectable({
  channel: setWindowStateChannel,
  getHandler: (di) => {
    const find = di.inject(findWindowInjectable);

    return ({ window, state }) => find(window)?.setState(state);
  },
});

export const focusWindowListenerInjectable = getRequestChannelListenerInjectable({
  channel: focusWindowChannel,
  getHandler: (di) => {
    const find = di.inject(findWindowInjectable);

    return (window) => find(window)?.focus();
  },
});
