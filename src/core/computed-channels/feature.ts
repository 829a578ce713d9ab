import { getFeature } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import {
  computedChannelInjectable,
  computedChannelObservableStateInjectable,
  computedChannelReceiverChannelListenerInjectable,
  followComputedChannelInjectable,
  getObservationIdInjectable,
  observeAgainOnProvidersStartedListenerInjectable,
  observedComputedChannelsInjectable,
} from "./following.ts";
import {
  announceComputedChannelProvidersStartedInjectable,
  computedChannelAdministrationListenerInjectable,
} from "./providing.ts";

export const computedChannelFeature = getFeature({
  id: "computed-channel",
  register: (di) =>
    di.register(
      observedComputedChannelsInjectable,
      getObservationIdInjectable,
      computedChannelObservableStateInjectable,
      computedChannelInjectable,
      followComputedChannelInjectable,
      computedChannelReceiverChannelListenerInjectable,
      observeAgainOnProvidersStartedListenerInjectable,
      computedChannelAdministrationListenerInjectable,
      announceComputedChannelProvidersStartedInjectable,
    ),
  dependencies: [messagingFeature],
});
