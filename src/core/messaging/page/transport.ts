/*
 * Carries a window's messages and requests to main over one connection. A message goes out under
 * its own channel, for main's listeners, and again through the broker channel unless it is for
 * main only; main then sends it to all windows, this one included. Requests go to main unless an
 * answer was given beforehand.
 */
import { getInjectable } from "#core/container/injectable.ts";
import {
  mainProcessInjectionToken,
  pageServicesInjectionToken,
} from "#core/desktop-access/page/contracts.ts";
import { __messagingBrokerChannel } from "../broker-channel.ts";
import {
  enlistMessageChannelListenerInjectionToken,
  enlistRequestChannelListenerInjectionToken,
  requestFromChannelInjectionToken,
  sendMessageToChannelInjectionToken,
} from "../contracts.ts";
import { firstAnswersInjectionToken } from "./contracts.ts";

export const enlistMessageChannelListenerInjectable = getInjectable({
  id: "enlist-message-channel-listener",
  injectionToken: enlistMessageChannelListenerInjectionToken,
  instantiate: (di) => {
    const services = di.inject(pageServicesInjectionToken);

    return ({ channel, handler }) => services.onMessage(channel.id, (message) => handler(message));
  },
});

export const enlistRequestChannelListenerInjectable = getInjectable({
  id: "enlist-request-channel-listener",
  injectionToken: enlistRequestChannelListenerInjectionToken,
  instantiate:
    () =>
    ({ channel }) => {
      // Thrown on enlisting, so before any request could arrive.
      throw new Error(
        `Tried to answer requests of "${channel.id}" in a window, but only the main process does`,
      );
    },
});

export const sendMessageToChannelInjectable = getInjectable({
  id: "send-message-to-channel",
  injectionToken: sendMessageToChannelInjectionToken,
  instantiate: (di) => {
    const main = di.inject(mainProcessInjectionToken);

    return (channel, message?: unknown) => {
      main.send(channel.id, message);

      if (!channel.isForMain) {
        main.send(__messagingBrokerChannel.id, { channelId: channel.id, message });
      }
    };
  },
});

export const requestFromChannelInjectable = getInjectable({
  id: "request-from-channel",
  injectionToken: requestFromChannelInjectionToken,
  instantiate: (di) => {
    const main = di.inject(mainProcessInjectionToken);
    // Optional: where none are registered, this is undefined and each request goes to main.
    const [firstAnswers] = di.injectMany(firstAnswersInjectionToken);

    return async ({ id }, request?: unknown) => {
      // Asks `has` and not the value, since an answer may itself be undefined.
      if (firstAnswers?.has(id)) {
        const answer = firstAnswers.get(id);
        // Gone after one use, so the next request under this id gets a current value from main.
        firstAnswers.delete(id);

        return answer as never;
      }

      return main.request(id, request) as Promise<never>;
    };
  },
});
