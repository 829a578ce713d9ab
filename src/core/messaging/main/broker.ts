/*
 * Passes on, in main, what a window sends for everyone: the handler unwraps the channel id and the
 * message and sends that message again from main.
 */
import { __messagingBrokerChannel } from "../broker-channel.ts";
import {
  getMessageChannel,
  getMessageChannelListenerInjectable,
  sendMessageToChannelInjectionToken,
} from "../contracts.ts";

export const brokerListenerInjectable = getMessageChannelListenerInjectable({
  id: "broker-listener",
  channel: __messagingBrokerChannel,
  getHandler: (di) => {
    const sendMessageToChannel = di.inject(sendMessageToChannelInjectionToken);

    return ({ channelId, message }) =>
      sendMessageToChannel(getMessageChannel<unknown>(channelId), message);
  },
});
