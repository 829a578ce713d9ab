/*
 * Turns the general ways to send and to request into functions bound to one channel. The
 * underlying function is injected once, when the factory is made, and shared by all channels it is
 * then called with.
 */
import { provide } from "#core/container/injectable.ts";
import {
  messageChannelSenderForInjectionToken,
  requestChannelRequesterForInjectionToken,
  requestFromChannelInjectionToken,
  sendMessageToChannelInjectionToken,
  voidMessageChannelSenderForInjectionToken,
} from "./contracts.ts";

export const messageChannelSenderForInjectable = provide(
  messageChannelSenderForInjectionToken,
  (di) => {
    const sendMessageToChannel = di.inject(sendMessageToChannelInjectionToken);

    // Spread as given, so a call without a message passes no argument on, not an undefined one.
    return (channel) =>
      (...message) =>
        sendMessageToChannel(channel, ...(message as never));
  },
);

export const voidMessageChannelSenderForInjectable = provide(
  voidMessageChannelSenderForInjectionToken,
  (di) => {
    const sendMessageToChannel = di.inject(sendMessageToChannelInjectionToken);

    return (channel) => () => sendMessageToChannel(channel);
  },
);

export const requestChannelRequesterForInjectable = provide(
  requestChannelRequesterForInjectionToken,
  (di) => {
    const requestFromChannel = di.inject(requestFromChannelInjectionToken);

    return (channel) =>
      (...request) =>
        requestFromChannel(channel, ...(request as never));
  },
);
