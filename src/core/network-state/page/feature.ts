import { getFeature } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { tellingOfNetworkState } from "./tell-network-state.ts";

/** Lets every window tell when its page loses the network, and when it is back. */
export const networkRendererFeature = getFeature({
  id: "network-renderer",
  register: (di) => di.register(tellingOfNetworkState),
  dependencies: [applicationFeature, messagingFeature],
});
