/*
 * Gives windows the functions that send a cluster's id to main over the three channels for
 * deleting. Each requester binds a token of the contracts to its channel, so a caller injects the
 * token and needn't know that the work is done in another process.
 */
import { getChannelRequesterInjectable } from "#core/messaging/contracts.ts";
import {
  clearClusterAsDeletingChannel,
  deleteClusterChannel,
  requestClearClusterAsDeletingInjectionToken,
  requestDeleteClusterInjectionToken,
  requestSetClusterAsDeletingInjectionToken,
  setClusterAsDeletingChannel,
} from "../contracts.ts";

export const requestDeleteClusterInjectable = getChannelRequesterInjectable({
  id: "request-delete-cluster",
  injectionToken: requestDeleteClusterInjectionToken,
  channel: deleteClusterChannel,
});

export const requestSetClusterAsDeletingInjectable = getChannelRequesterInjectable({
  id: "request-set-cluster-as-deleting",
  injectionToken: requestSetClusterAsDeletingInjectionToken,
  channel: setClusterAsDeletingChannel,
});

export const requestClearClusterAsDeletingInjectable = getChannelRequesterInjectable({
  id: "request-clear-cluster-as-deleting",
  injectionToken: requestClearClusterAsDeletingInjectionToken,
  channel: clearClusterAsDeletingChannel,
});
