/*
 * Lets a window ask for the deletion of a cluster, and set or clear its mark as being deleted. All
 * three are the same function over different channels: it sends the cluster id and returns the
 * promise of the answer.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import {
  clearClusterAsDeletingChannel,
  deleteClusterChannel,
  requestClearClusterAsDeletingInjectionToken,
  requestDeleteClusterInjectionToken,
  requestSetClusterAsDeletingInjectionToken,
  setClusterAsDeletingChannel,
} from "../contracts.ts";

/**
 * The types are taken from the delete request, so the other tokens and channels have to match its
 * shape: a cluster id goes in.
 */
const getRequestInjectable = (
  id: string,
  injectionToken: typeof requestDeleteClusterInjectionToken,
  channel: typeof deleteClusterChannel,
) =>
  getInjectable({
    id,
    injectionToken,
    instantiate: (di) => {
      const requestFromChannel = di.inject(requestFromChannelInjectionToken);

      return (clusterId: string) => requestFromChannel(channel, clusterId);
    },
  });

export const requestDeleteClusterInjectable = getRequestInjectable(
  "request-delete-cluster",
  requestDeleteClusterInjectionToken,
  deleteClusterChannel,
);

/**
 * Only sends the mark. Nothing here ties it to the deletion, so the order of the requests is up to
 * the caller.
 */
export const requestSetClusterAsDeletingInjectable = getRequestInjectable(
  "request-set-cluster-as-deleting",
  requestSetClusterAsDeletingInjectionToken,
  setClusterAsDeletingChannel,
);

export const requestClearClusterAsDeletingInjectable = getRequestInjectable(
  "request-clear-cluster-as-deleting",
  requestClearClusterAsDeletingInjectionToken,
  clearClusterAsDeletingChannel,
);
