/*
 * Ties two requests about a cluster to their channels, so that callers inject a function and
 * needn't know which channel carries it.
 */
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import {
  getChannelRequesterInjectable,
  requestFromChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import {
  kubectlVersionChannel,
  refreshClusterAccessibilityAndMetadataChannel,
  requestKubectlVersionInjectionToken,
  requestRefreshClusterAccessibilityAndMetadata,
} from "./contracts.ts";

export const requestKubectlVersionInjectable = getInjectable({
  id: "request-kubectl-version",
  injectionToken: requestKubectlVersionInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // The cluster is fixed on injection and the returned function takes no argument. Its instance is
  // kept per cluster, but the answer isn't: calling it twice sends two requests.
  instantiate: (di, clusterId: string) => {
    const requestFromChannel = di.inject(requestFromChannelInjectionToken);

    return () => requestFromChannel(kubectlVersionChannel, clusterId);
  },
});

export const requestRefreshInjectable = getChannelRequesterInjectable({
  id: "request-refresh-cluster-accessibility-and-metadata",
  injectionToken: requestRefreshClusterAccessibilityAndMetadata,
  channel: refreshClusterAccessibilityAndMetadataChannel,
});
