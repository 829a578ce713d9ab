/*
 * Keeps main's map of the sub-windows that are open or about to open, finds windows in it, and
 * derives two views from it: the list that pages follow over a channel, and the windows that
 * messages can be sent to. An entry pairs a request with its window. Both views are computed from
 * the map, so they follow when an entry is added, replaced or deleted, but not when something
 * inside an entry is changed.
 */
import { computed, observable } from "mobx";
import { getComputedChannelObserverInjectable } from "#core/computed-channels/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import {
  type SubWindowRef,
  type WindowForMessaging,
  windowsForMessagingInjectionToken,
} from "#shell/window-messaging/contracts.ts";
import type { OstrelWindow } from "#shell/windows/main/contracts.ts";
import { getOpening, openSubWindowsChannel, type SubWindowRequest } from "../channels.ts";
import { getSubWindowKey, toSubWindow } from "../contracts.ts";

export type OpenSubWindow = {
  readonly request: SubWindowRequest;
  readonly window: OstrelWindow;
};

/** By their keys, in the order that they opened in. Those that are about to open are among them. */
export const openSubWindowsInjectable = make("open-sub-windows", () =>
  observable.map<string, OpenSubWindow>([], { deep: false }),
);

/** The open window of a name, or one that continues the window which had that name. */
export const findSubWindowInjectable = make("find-sub-window", (di) => {
  const open = di.inject(openSubWindowsInjectable);

  return (ref: SubWindowRef): OpenSubWindow | undefined => {
    const key = getSubWindowKey(ref);

    // A window's own key goes first. Otherwise the opening decides: if A has closed and B
    // continues it, a ref to A finds B.
    return (
      open.get(key) ??
      open.values().find(({ request }) => getSubWindowKey(getOpening(request)) === key)
    );
  };
});

export const openSubWindowsObserverInjectable = getComputedChannelObserverInjectable(
  openSubWindowsChannel,
  (di) => {
    const open = di.inject(openSubWindowsInjectable);

    // An entry that is set again under its key keeps its place, so another title doesn't reorder
    // the list.
    return computed(() =>
      Array.from(open.values(), ({ request }) => ({
        kindId: request.kindId,
        id: request.id,
        title: request.title,
        opening: getOpening(request),
      })),
    );
  },
);

export const subWindowsForMessagingInjectable = getInjectable({
  id: "sub-windows-for-messaging",
  injectionToken: windowsForMessagingInjectionToken,
  instantiate: (di) => {
    const open = di.inject(openSubWindowsInjectable);

    return computed(() =>
      Array.from(
        open.values(),
        ({ request, window }): WindowForMessaging => ({ id: toSubWindow(request), window }),
      ),
    );
  },
});
