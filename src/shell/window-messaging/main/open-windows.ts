import { computed, observable, runInAction, when } from "mobx";
import { getComputedChannelObserverInjectable } from "#core/computed-channels/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { noop } from "#core/utilities/values/defined.ts";
import {
  describeWindowWire,
  type Envelope,
  envelopeChannel,
  isWindowOpenChannel,
  openWindowsChannel,
  pageStartedChannel,
} from "../channels.ts";
import {
  allWindows,
  getWindowKey,
  isSameWindow,
  type WindowForMessaging,
  type WindowId,
  windowsForMessagingInjectionToken,
} from "../contracts.ts";

export const windowsForMessagingInMainInjectable = make("windows-for-messaging-in-main", (di) => {
  const lists = di.inject(computedInjectManyInjectionToken)(windowsForMessagingInjectionToken);
  const windows = computed(() => lists.get().flatMap((list) => list.get()));

  return {
    windows,
    find: (id: WindowId) => windows.get().find((window) => isSameWindow(window.id, id)),
  };
});

/** The last page that has started to listen in each window, by the window's key. It may have gone since. */
export const startedPagesInjectable = make("started-pages", () =>
  observable.map<string, object>([], { deep: false }),
);

export const pageStartedListenerInjectable = getRequestChannelListenerInjectable({
  channel: pageStartedChannel,
  getHandler: (di) => {
    const { find } = di.inject(windowsForMessagingInMainInjectable);
    const started = di.inject(startedPagesInjectable);

    return (id) => {
      const page = find(id)?.window.connectedPage.get();

      if (page) {
        runInAction(() => started.set(getWindowKey(id), page));
      }
    };
  },
});

/** Gives the page that listens in a window. There is none while the window loads, or after a crash. */
export const getListeningPageInjectable = make("get-listening-page", (di) => {
  const started = di.inject(startedPagesInjectable);

  return ({ id, window }: WindowForMessaging) => {
    const page = window.connectedPage.get();

    return started.get(getWindowKey(id)) === page ? page : undefined;
  };
});

/** Sends to a window that listens. Others get nothing, so this is for what they are told once they do. */
export const sendIfListeningInjectable = make("send-to-window-if-it-listens", (di) => {
  const { find } = di.inject(windowsForMessagingInMainInjectable);
  const getListeningPage = di.inject(getListeningPageInjectable);

  return (to: WindowId, envelope: Envelope) => {
    const found = find(to);

    if (found && getListeningPage(found)) {
      found.window.send({ channel: envelopeChannel.id, data: envelope });
    }
  };
});

/** Waits for windows that are about to listen, and rejects for one that is not open. */
export const deliverToWindowInjectable = make("deliver-to-window", (di) => {
  const { windows, find } = di.inject(windowsForMessagingInMainInjectable);
  const getListeningPage = di.inject(getListeningPageInjectable);
  const send = di.inject(sendIfListeningInjectable);

  const deliverToOne = async (to: WindowId, envelope: Envelope) => {
    await when(() => {
      const found = find(to);

      return !found || getListeningPage(found) !== undefined;
    });

    if (!find(to)) {
      throw new Error(`Cannot deliver to ${describeWindowWire(to)}: it is not open`);
    }

    send(to, envelope);
  };

  return async (to: WindowId | typeof allWindows, envelope: Envelope) => {
    if (to !== allWindows) {
      return deliverToOne(to, envelope);
    }

    for (const { id } of windows.get()) {
      // One that closes before it listens is no longer among all windows.
      deliverToOne(id, envelope).catch(noop);
    }
  };
});

export const isWindowOpenListenerInjectable = getRequestChannelListenerInjectable({
  channel: isWindowOpenChannel,
  getHandler: (di) => {
    const { find } = di.inject(windowsForMessagingInMainInjectable);

    return (window) => find(window) !== undefined;
  },
});

export const openWindowsObserverInjectable = getComputedChannelObserverInjectable(
  openWindowsChannel,
  (di) => {
    const { windows } = di.inject(windowsForMessagingInMainInjectable);

    return computed(() => windows.get().map(({ id }) => id));
  },
);
