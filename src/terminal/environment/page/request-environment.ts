import { getInjectable } from "#core/container/injectable.ts";
import { requestChannelRequesterForInjectionToken } from "#core/messaging/contracts.ts";
import { clusterShellEnvChannel, requestClusterShellEnvInjectionToken } from "../contracts.ts";

export const requestClusterShellEnvInjectable = getInjectable({
  id: "request-cluster-shell-env",
  injectionToken: requestClusterShellEnvInjectionToken,
  instantiate: (di) => di.inject(requestChannelRequesterForInjectionToken)(clusterShellEnvChannel),
});
