/*
 * Connects channels to the desktop shell in main. Listeners are enlisted with its services, which
 * call them for what arrives from windows. A message sent from here goes to all windows and then
 * straight to the matching listeners of main, while a request stays in this process and goes to
 * its own listener.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { encodeMessage } from "#desktop/connection/peer.ts";
import {
  enlistMessageChannelListenerInjectionToken,
  enlistRequestChannelListenerInjectionToken,
  messageChannelListenerInjectionToken,
  requestChannelListenerInjectionToken,
  requestFromChannelInjectionToken,
  sendMessageToChannelInjectionToken,
} from "../contracts.ts";

export const enlistMessageChannelListenerInjectable = getInjectable({
  id: "enlist-message-channel-listener",
  injectionToken: enlistMessageChannelListenerInjectionToken,
  instantiate: (di) => {
    const { services } = di.inject(desktopInjectionToken);

    return ({ channel, handler }) => services.onMessage(channel.id, (message) => handler(message));
  },
});

export const enlistRequestChannelListenerInjectable = getInjectable({
  id: "enlist-request-channel-listener-for-main",
  injectionToken: enlistRequestChannelListenerInjectionToken,
  instantiate: (di) => {
    const { services } = di.inject(desktopInjectionToken);

    // Handlers are given the request and `untilSenderGoes`, but not the window that asks.
    return ({ channel, handler }) =>
      services.onRequest(channel.id, (request, _window, untilSenderGoes) =>
        handler(request, untilSenderGoes),
      );
  },
});

export const sendMessageToChannelInjectable = getInjectable({
  id: "send-message-to-channel",
  injectionToken: sendMessageToChannelInjectionToken,
  instantiate: (di) => (channel, message?: unknown) => {
    // Encoded once and ahead of the loop, so all windows get the same bytes.
    const encoded = encodeMessage(channel.id, message);

    // Who sends may be made before the desktop shell is ready.
    for (const { page } of di.inject(desktopInjectionToken).windows.all()) {
      page.sendEncoded(encoded);
    }

    // The channel itself counts, not its id: what main passes on for a window reached its own
    // listeners before.
    for (const listener of di.injectMany(messageChannelListenerInjectionToken)) {
      if (listener.channel === channel) {
        listener.handler(message);
      }
    }
  },
});

export const requestFromChannelInjectable = getInjectable({
  id: "request-from-channel",
  injectionToken: requestFromChannelInjectionToken,
  // As the function is async, a missing listener shows as a rejected promise and not as an
  // immediate throw.
  instantiate: (di) => async (channel, request?: unknown) => {
    const listener = di
      .injectMany(requestChannelListenerInjectionToken)
      .find((candidate) => candidate.channel === channel);

    if (!listener) {
      throw new Error(`No handlers for request channel "${channel.id}" have been registered`);
    }

    // Called without a second argument, so a handler asked by main itself must do without
    // `untilSenderGoes`.
    return listener.handler(request) as never;
  },
});
