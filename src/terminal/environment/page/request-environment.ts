/*
 * Lets a window ask main for a cluster's shell environment by sending the cluster id over the
 * channel.
 */
import { getChannelRequesterInjectable } from "#core/messaging/contracts.ts";
import { clusterShellEnvChannel, requestClusterShellEnvInjectionToken } from "../contracts.ts";

export const requestClusterShellEnvInjectable = getChannelRequesterInjectable({
  id: "request-cluster-shell-env",
  injectionToken: requestClusterShellEnvInjectionToken,
  channel: clusterShellEnvChannel,
});
