/*
 * Sends the id of a newly connected cluster over a message channel and, where the message arrives,
 * passes it to every registered reaction.
 */
import { provide } from "#core/container/injectable.ts";
import {
  getMessageChannelListenerInjectable,
  messageChannelSenderForInjectionToken,
} from "#core/messaging/contracts.ts";
import {
  emitClusterConnectedInjectionToken,
  onClusterConnectedChannel,
  onClusterConnectedInjectionToken,
} from "./contracts.ts";

export const emitClusterConnectedInjectable = provide(emitClusterConnectedInjectionToken, (di) =>
  di.inject(messageChannelSenderForInjectionToken)(onClusterConnectedChannel),
);

export const onClusterConnectedChannelListenerInjectable = getMessageChannelListenerInjectable({
  id: "standard",
  channel: onClusterConnectedChannel,
  getHandler: (di) => (clusterId) => {
    // A contribution can be a function or a promise of one. None is awaited, so a slow one doesn't
    // hold up the others.
    for (const contribution of di.injectMany(onClusterConnectedInjectionToken)) {
      void Promise.resolve(contribution).then((react) => react(clusterId));
    }
  },
});
