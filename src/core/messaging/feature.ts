import { applicationFeature } from "#core/application/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { listeningOfChannels } from "./listening.ts";
import {
  messageChannelSenderForInjectable,
  requestChannelRequesterForInjectable,
  voidMessageChannelSenderForInjectable,
} from "./senders.ts";
import { testUtilRunnableInjectable } from "./substitutes.ts";

export const messagingFeature = getFeature({
  id: "messaging",
  register: (di) =>
    di.register(
      listeningOfChannels,
      messageChannelSenderForInjectable,
      voidMessageChannelSenderForInjectable,
      requestChannelRequesterForInjectable,
      testUtilRunnableInjectable,
    ),
  dependencies: [applicationFeature],
});
