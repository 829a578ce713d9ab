import { getInjectable } from "#core/container/injectable.ts";
import { requestChannelRequesterForInjectionToken } from "#core/messaging/contracts.ts";
import {
  activateClusterChannel,
  deactivateClusterChannel,
  requestClusterActivationInjectionToken,
  requestClusterDeactivationInjectionToken,
} from "#kube/clusters/contracts.ts";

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
