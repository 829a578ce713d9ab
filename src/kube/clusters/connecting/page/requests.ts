import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import {
  requestChannelRequesterForInjectionToken,
  requestFromChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import {
  activateClusterChannel,
  deactivateClusterChannel,
  requestClusterActivationInjectionToken,
  requestClusterDeactivationInjectionToken,
} from "#kube/clusters/contracts.ts";
import { ensureKubeconfigFileChannel, ensureKubeconfigFileInjectionToken } from "../contracts.ts";

export const requestClusterActivationInjectable = getInjectable({
  id: "request-cluster-activation",
  injectionToken: requestClusterActivationInjectionToken,
  instantiate: (di) => di.inject(requestChannelRequesterForInjectionToken)(activateClusterChannel),
});

export const requestClusterDeactivationInjectable = getInjectable({
  id: "request-cluster-deactivation",
  injectionToken: requestClusterDeactivationInjectionToken,
  instantiate: (di) =>
    di.inject(requestChannelRequesterForInjectionToken)(deactivateClusterChannel),
});

export const ensureKubeconfigFileInjectable = getInjectable({
  id: "ensure-kubeconfig-file",
  injectionToken: ensureKubeconfigFileInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const requestFromChannel = di.inject(requestFromChannelInjectionToken);

    return () => requestFromChannel(ensureKubeconfigFileChannel, { clusterId });
  },
});
