/*
 * Registers what a window needs to enlist message and request listeners, to send messages and to
 * make requests, on top of the shared messaging that it names as a dependency.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { messagingFeature } from "../feature.ts";
import {
  enlistMessageChannelListenerInjectable,
  enlistRequestChannelListenerInjectable,
  requestFromChannelInjectable,
  sendMessageToChannelInjectable,
} from "./transport.ts";

export const messagingFeatureForRenderer = getFeature({
  id: "messaging-for-renderer",
  register: (di) =>
    di.register(
      enlistMessageChannelListenerInjectable,
      enlistRequestChannelListenerInjectable,
      sendMessageToChannelInjectable,
      requestFromChannelInjectable,
    ),
  dependencies: [messagingFeature],
});
