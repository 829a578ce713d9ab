/*
 * Builds live records of windows and displays out of the lists that arrive over channels, and
 * passes requests to change windows on. Two sources follow the channels, one for windows and one
 * for displays, and both rest on createRecords. The reactive readers hand out what a source
 * follows, while the one-time readers request the current list first and put it through the
 * toRecords of the same source. The lookup of a single window builds on the followed list too, but
 * waits until the window turns up in it.
 */
import { comparer, computed } from "mobx";
import { followComputedChannelInjectionToken } from "#core/computed-channels/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import {
  getChannelRequesterInjectable,
  requestFromChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { waitUntilDefined } from "#core/utilities/reactive/wait-until-defined.ts";
import { subWindowShowingPlaceInjectionToken } from "#shell/sub-windows/kinds/places/contracts.ts";
import {
  type DisplayRecord,
  displayRecordsInjectionToken,
  displayRecordsReactiveInjectionToken,
  focusWindowInjectionToken,
  setWindowBoundsInjectionToken,
  setWindowStateInjectionToken,
  type WindowRecord,
  windowRecordOfInjectionToken,
  windowRecordsInjectionToken,
  windowRecordsReactiveInjectionToken,
} from "#shell/sub-windows/layouts/contracts.ts";
import {
  getWindowKey,
  isApplicationWindow,
  type WindowId,
} from "#shell/window-messaging/contracts.ts";
import {
  displaysChannel,
  displaysNowChannel,
  focusWindowChannel,
  type ListedWindow,
  setWindowBoundsChannel,
  setWindowStateChannel,
  windowLayoutsChannel,
  windowLayoutsNowChannel,
} from "../layout-channels.ts";
import { describeOpenWindowInjectable } from "./describe-windows.ts";
import { createRecords } from "./records.ts";

/** How long a window that somebody has asked to open may take until main lists it, in milliseconds. */
const patience = 10_000;

/**
 * Until the first list arrives over the channel, the followed value is empty, so "no windows" may
 * also mean "not told yet".
 */
export const recordsOfWindowsInjectable = make("records-of-windows", (di) => {
  const describe = di.inject(describeOpenWindowInjectable);
  const layouts = di.inject(followComputedChannelInjectionToken)({
    channel: windowLayoutsChannel,
    pendingValue: [],
  })();

  // The map `listed` stays in here for waitFor, and only the rest is handed out. Windows are found
  // by getWindowKey because an id may be an object like { kind: "pods:logs", id: "a" }, which a
  // Map would compare by identity.
  const { listed, ...records } = createRecords(
    layouts,
    ({ window }) => getWindowKey(window),
    (layout): WindowRecord => {
      // These three are read once, when the record is made, and don't follow later layouts. What
      // may change has to go through `follow`.
      const { window, isResizable, minimumSize } = layout.get();
      // Comparing by structure keeps readers of one field quiet when another changes: a new title
      // with equal bounds wakes nobody who reads only the bounds.
      const follow = <Key extends keyof ListedWindow>(key: Key) =>
        computed(() => layout.get()[key], { equals: comparer.structural });

      return {
        window,
        title: follow("title"),
        bounds: follow("bounds"),
        normalBounds: follow("normalBounds"),
        state: follow("state"),
        isFocused: follow("isFocused"),
        displayId: follow("displayId"),
        isResizable,
        minimumSize,
        // Describes the window at the time of the call, not as it was when the record was made.
        describeReopening: () => describe(window),
      };
    },
  );

  return {
    ...records,
    /** Resolves once the window is listed, or to nothing when it isn't in time. */
    waitFor: async (getWindow: () => WindowId): Promise<WindowRecord | undefined> => {
      // The window's id is asked for inside the tracked function, so the search moves on to
      // another window when getWindow starts to give a different one.
      const found = await waitUntilDefined(() => listed.get().get(getWindowKey(getWindow())), {
        signal: AbortSignal.timeout(patience),
      });

      // Running out of time is no error for the caller: it gets undefined instead of a rejection.
      return found.isOk ? records.toRecords([found.value])[0] : undefined;
    },
  };
});

export const windowRecordsInjectable = provide(windowRecordsInjectionToken, (di) => {
  const request = di.inject(requestFromChannelInjectionToken);
  const { toRecords } = di.inject(recordsOfWindowsInjectable);

  // Asks for the list as it is now, because the followed one may still be the empty pending value.
  return async () => toRecords(await request(windowLayoutsNowChannel));
});

export const windowRecordsReactiveInjectable = provide(
  windowRecordsReactiveInjectionToken,
  (di) => di.inject(recordsOfWindowsInjectable).reactive,
);

export const windowRecordOfInjectable = provide(windowRecordOfInjectionToken, (di) => {
  const { waitFor } = di.inject(recordsOfWindowsInjectable);

  return async (window) => {
    // Looked up at each call and possibly absent. Without it, the window is searched for by its
    // own id.
    const [findShowing] = di.injectMany(subWindowShowingPlaceInjectionToken);
    // The application window is never looked up as a place. The time limit of waitFor starts only
    // after this answer has come.
    const showing = isApplicationWindow(window) ? undefined : await findShowing?.(window);

    // The window that is to show the place may be on its way.
    return waitFor(() => showing?.get() ?? window);
  };
});

/**
 * The id identifies the record and is therefore a plain value. The work area is an object and
 * needs comparing by structure, which a boolean like isPrimary doesn't.
 */
export const recordsOfDisplaysInjectable = make("records-of-displays", (di) =>
  createRecords(
    di.inject(followComputedChannelInjectionToken)({
      channel: displaysChannel,
      pendingValue: [],
    })(),
    ({ id }) => id,
    (display): DisplayRecord => ({
      id: display.get().id,
      isPrimary: computed(() => display.get().isPrimary),
      workArea: computed(() => display.get().workArea, { equals: comparer.structural }),
    }),
  ),
);

export const displayRecordsInjectable = provide(displayRecordsInjectionToken, (di) => {
  const request = di.inject(requestFromChannelInjectionToken);
  const { toRecords } = di.inject(recordsOfDisplaysInjectable);

  // As with windows, a fresh request avoids taking the pending empty list for the answer.
  return async () => toRecords(await request(displaysNowChannel));
});

export const displayRecordsReactiveInjectable = provide(
  displayRecordsReactiveInjectionToken,
  (di) => di.inject(recordsOfDisplaysInjectable).reactive,
);

export const focusWindowInjectable = getChannelRequesterInjectable({
  id: "focus-window",
  injectionToken: focusWindowInjectionToken,
  channel: focusWindowChannel,
});

export const setWindowBoundsInjectable = getChannelRequesterInjectable({
  id: "set-window-bounds",
  injectionToken: setWindowBoundsInjectionToken,
  channel: setWindowBoundsChannel,
});

/**
 * Written out, unlike the two requesters above, because callers pass two arguments and the channel
 * takes a single object.
 */
export const setWindowStateInjectable = provide(setWindowStateInjectionToken, (di) => {
  const request = di.inject(requestFromChannelInjectionToken);

  return (window, state) => request(setWindowStateChannel, { window, state });
});
