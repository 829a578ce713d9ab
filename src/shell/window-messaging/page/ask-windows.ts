/*
 * Lets a window reach others by asking main over request channels. Messages go out with the id of
 * this window as their sender, and one question about an open window is a plain request. The
 * reactive form follows the list of open windows instead and derives its answer from that.
 */
import { computed, when } from "mobx";
import { followComputedChannelInjectionToken } from "#core/computed-channels/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import {
  getChannelRequesterInjectable,
  requestFromChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { isWindowOpenChannel, openWindowsChannel, relayMessageChannel } from "../channels.ts";
import {
  getWindowKey,
  sendMessageToWindowInjectionToken,
  thisWindowIdInjectionToken,
  windowIsOpenInjectionToken,
  windowIsOpenReactiveInjectionToken,
} from "../contracts.ts";

export const sendMessageToWindowInjectable = getInjectable({
  id: "send-message-to-window-through-main",
  injectionToken: sendMessageToWindowInjectionToken,
  instantiate: (di) => {
    const from = di.inject(thisWindowIdInjectionToken);
    const request = di.inject(requestFromChannelInjectionToken);

    return (to, { id: channelId }, message?: unknown) =>
      request(relayMessageChannel, { from, to, channelId, message });
  },
});

export const windowIsOpenInjectable = getChannelRequesterInjectable({
  id: "window-is-open-through-main",
  injectionToken: windowIsOpenInjectionToken,
  channel: isWindowOpenChannel,
});

export const windowIsOpenReactiveInjectable = getInjectable({
  id: "window-is-open-reactive-through-main",
  injectionToken: windowIsOpenReactiveInjectionToken,
  instantiate: (di) => {
    const windows = di.inject(followComputedChannelInjectionToken)({
      channel: openWindowsChannel,
      pendingValue: undefined,
    })();
    // Kept alive so that the list stays subscribed and cached after the wait below has ended, even
    // while nobody observes an answer.
    const openKeys = computed(() => windows.get()?.map(getWindowKey), { keepAlive: true });

    // Resolves once the list has arrived, so that false means the window is not open, and not that
    // the list is still pending.
    return async (window) => {
      await when(() => openKeys.get() !== undefined);

      return computed(() => openKeys.get()?.includes(getWindowKey(window)) === true);
    };
  },
});
