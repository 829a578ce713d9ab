import { computed, observable, runInAction, when } from "mobx";
import { getComputedChannelObserverInjectable } from "#core/computed-channels/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { troublesOfWindowInjectionToken } from "#shell/windows/main/contracts.ts";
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
  type WindowId,
  windowsForMessagingInjectionToken,
} from "../contracts.ts";

export const windowsForMessagingInMainInjectable = getInjectable({
  id: "windows-for-messaging-in-main",
  instantiate: (di) => {
    const lists = di.inject(computedInjectManyInjectionToken)(windowsForMessagingInjectionToken);
    const windows = computed(() => lists.get().flatMap((list) => list.get()));

    return {
      windows,
      find: (id: WindowId) => windows.get().find((window) => isSameWindow(window.id, id)),
    };
  },
});

/**
 * The page that listens in each window, by the window's key: an object that tells it from the next one. A
 * window has none while it loads, and after its page has crashed.
 */
export const listeningPagesInjectable = getInjectable({
  id: "listening-pages",
  instantiate: () => observable.map<string, object>([], { deep: false }),
});

export const pageStartedListenerInjectable = getRequestChannelListenerInjectable({
  channel: pageStartedChannel,
  getHandler: (di) => {
    const pages = di.inject(listeningPagesInjectable);

    return (window) => runInAction(() => void pages.set(getWindowKey(window), {}));
  },
});

export const forgetCrashedPagesInjectable = getInjectable({
  id: "forget-crashed-pages",
  injectionToken: troublesOfWindowInjectionToken,
  instantiate: (di) => {
    const { windows } = di.inject(windowsForMessagingInMainInjectable);
    const pages = di.inject(listeningPagesInjectable);

    return ({ id }) => ({
      renderProcessGone: () =>
        runInAction(() => {
          for (const crashed of windows.get().filter(({ window }) => window.id === id)) {
            pages.delete(getWindowKey(crashed.id));
          }
        }),
      unresponsive: noop,
      stillUnresponsive: noop,
      responsive: noop,
    });
  },
});

/** Sends to a window that listens. Others get nothing, so this is for what they are told once they do. */
export const sendIfListeningInjectable = getInjectable({
  id: "send-to-window-if-it-listens",
  instantiate: (di) => {
    const { find } = di.inject(windowsForMessagingInMainInjectable);
    const pages = di.inject(listeningPagesInjectable);

    return (to: WindowId, envelope: Envelope) => {
      if (pages.has(getWindowKey(to))) {
        find(to)?.window.send({ channel: envelopeChannel.id, data: envelope });
      }
    };
  },
});

/** Waits for windows that are about to listen, and rejects for one that is not open. */
export const deliverToWindowInjectable = getInjectable({
  id: "deliver-to-window",
  instantiate: (di) => {
    const { windows, find } = di.inject(windowsForMessagingInMainInjectable);
    const pages = di.inject(listeningPagesInjectable);
    const send = di.inject(sendIfListeningInjectable);

    const deliverToOne = async (to: WindowId, envelope: Envelope) => {
      await when(() => !find(to) || pages.has(getWindowKey(to)));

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
  },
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
