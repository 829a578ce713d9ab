import { getInjectable } from "#core/container/injectable.ts";
import {
  messageChannelSenderForInjectionToken,
  requestChannelRequesterForInjectionToken,
  requestFromChannelInjectionToken,
  sendMessageToChannelInjectionToken,
  voidMessageChannelSenderForInjectionToken,
} from "./contracts.ts";

export const messageChannelSenderForInjectable = getInjectable({
  id: "message-channel-sender-for",
  injectionToken: messageChannelSenderForInjectionToken,
  instantiate: (di) => {
    const sendMessageToChannel = di.inject(sendMessageToChannelInjectionToken);

    return (channel) =>
      (...message) =>
        sendMessageToChannel(channel, ...(message as never));
  },
});

export const voidMessageChannelSenderForInjectable = getInjectable({
  id: "void-message-channel-sender-for",
  injectionToken: voidMessageChannelSenderForInjectionToken,
  instantiate: (di) => {
    const sendMessageToChannel = di.inject(sendMessageToChannelInjectionToken);

    return (channel) => () => sendMessageToChannel(channel);
  },
});

export const requestChannelRequesterForInjectable = getInjectable({
  id: "request-channel-requester-for",
  injectionToken: requestChannelRequesterForInjectionToken,
  instantiate: (di) => {
    const requestFromChannel = di.inject(requestFromChannelInjectionToken);

    return (channel) =>
      (...request) =>
        requestFromChannel(channel, ...(request as never));
  },
});
