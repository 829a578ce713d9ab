/*
 * Lets a window know the sources of a cluster. The one in use is followed live over a computed
 * channel, while the list of all of them is requested from main.
 */
import { metricsSourcesOfClusterInjectionToken } from "#catalog/clusters/contracts.ts";
import { followComputedChannelInjectionToken } from "#core/computed-channels/contracts.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import {
  metricsSourceInUseInjectionToken,
  metricsSourcesChannel,
  primaryMetricsSourceChannel,
} from "../contracts.ts";

export const metricsSourceInUseInjectable = getInjectable({
  id: "metrics-source-in-use",
  injectionToken: metricsSourceInUseInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // Undefined also stands for the time before main has answered, so it does not prove that the
  // cluster has no source.
  instantiate: (di, clusterId: string) =>
    di.inject(followComputedChannelInjectionToken)({
      channel: primaryMetricsSourceChannel,
      pendingValue: undefined,
    })(clusterId),
});

export const metricsSourcesOfClusterInjectable = getInjectable({
  id: "metrics-sources-of-cluster",
  injectionToken: metricsSourcesOfClusterInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // The request goes out when this is first injected for a cluster, and the singleton keeps its
  // outcome for later users.
  instantiate: (di, clusterId: string) =>
    di.inject(requestFromChannelInjectionToken)(metricsSourcesChannel, { clusterId }),
});
