import { getFeature } from "#core/container/features/feature.ts";
import { messagingFeature } from "../feature.ts";
import { brokerListenerInjectable } from "./broker.ts";
import {
  enlistMessageChannelListenerInjectable,
  enlistRequestChannelListenerInjectable,
  requestFromChannelInjectable,
  sendMessageToChannelInjectable,
} from "./transport.ts";

export const messagingFeatureForMain = getFeature({
  id: "messaging-for-main",
  register: (di) =>
    di.register(
      enlistMessageChannelListenerInjectable,
      enlistRequestChannelListenerInjectable,
      sendMessageToChannelInjectable,
      requestFromChannelInjectable,
      brokerListenerInjectable,
    ),
  dependencies: [messagingFeature],
});
