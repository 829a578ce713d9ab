/*
 * Sends a window's requests about a single cluster over channels. Activation and deactivation pass
 * their argument on as it is, while the request for a kubeconfig file is bound to its cluster when
 * it is injected.
 */
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import {
  getChannelRequesterInjectable,
  requestFromChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import {
  activateClusterChannel,
  deactivateClusterChannel,
  requestClusterActivationInjectionToken,
  requestClusterDeactivationInjectionToken,
} from "#kube/clusters/contracts.ts";
import { ensureKubeconfigFileChannel, ensureKubeconfigFileInjectionToken } from "../contracts.ts";

export const requestClusterActivationInjectable = getChannelRequesterInjectable({
  id: "request-cluster-activation",
  injectionToken: requestClusterActivationInjectionToken,
  channel: activateClusterChannel,
});

export const requestClusterDeactivationInjectable = getChannelRequesterInjectable({
  id: "request-cluster-deactivation",
  injectionToken: requestClusterDeactivationInjectionToken,
  channel: deactivateClusterChannel,
});

/**
 * Written out because the callers' function takes no argument: the id is the key of the instance
 * and is put into the message here. What is kept for each id is the function, not its answer, so
 * each call sends a new request.
 */
export const ensureKubeconfigFileInjectable = getInjectable({
  id: "ensure-kubeconfig-file",
  injectionToken: ensureKubeconfigFileInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const requestFromChannel = di.inject(requestFromChannelInjectionToken);

    return () => requestFromChannel(ensureKubeconfigFileChannel, { clusterId });
  },
});
