/*
 * Connects a cluster from a window and finds out why a connection failed. The reason comes from
 * the connection updates that are followed over a computed channel, apart from the error that the
 * caller holds. Asking for the reason therefore waits a moment for an update and falls back on
 * that error.
 */
import { computed } from "mobx";
import { followComputedChannelInjectionToken } from "#core/computed-channels/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { waitUntilDefined } from "#core/utilities/reactive/wait-until-defined.ts";
import {
  type ConnectionUpdate,
  clusterConnectionUpdatesChannel,
} from "#kube/clusters/contracts.ts";
import {
  connectClusterInApplicationWindowInjectionToken,
  connectClusterInjectionToken,
  getReasonOfFailedConnectionInjectionToken,
  whyClusterCouldNotConnectInjectionToken,
} from "../contracts.ts";

const noUpdates: readonly ConnectionUpdate[] = [];

export const whyClusterCouldNotConnectInjectable = provide(
  whyClusterCouldNotConnectInjectionToken,
  (di) => {
    // Until updates come in, the list is empty and the reason undefined, which is what lets
    // `waitUntilDefined` wait for it.
    const follow = di.inject(followComputedChannelInjectionToken)({
      channel: clusterConnectionUpdatesChannel,
      pendingValue: noUpdates,
    });

    return (clusterId) => {
      const updates = follow(clusterId);

      // The latest error wins: of info, error A, info, error B it gives B's message.
      return computed(() => updates.get().findLast(({ level }) => level === "error")?.message);
    };
  },
);

/** How long the reason of a failure may take to arrive, in milliseconds. */
const patience = 1_000;

export const getReasonOfFailedConnectionInjectable = provide(
  getReasonOfFailedConnectionInjectionToken,
  (di) => async (clusterId, error) => {
    // The signal is made for each call, so each has its full 1000 ms. An error update after 300 ms
    // gives its message, none in time gives the text of `error`.
    const why = await waitUntilDefined(di.inject(whyClusterCouldNotConnectInjectable)(clusterId), {
      signal: AbortSignal.timeout(patience),
    });

    return why.isOk ? why.value : formatUnknownError(error);
  },
);

/** The connection is main's, so any window can ask for it. */
export const connectClusterInApplicationWindowInjectable = provide(
  connectClusterInApplicationWindowInjectionToken,
  (di) => {
    const connectCluster = di.injectFactory(connectClusterInjectionToken);
    const logWarning = di.inject(logWarningInjectionToken);

    return (clusterId) => {
      // The caller gets no promise, so a rejection has to end here: it is logged, and would
      // otherwise go unhandled.
      connectCluster(clusterId).catch((error) =>
        logWarning(`Could not connect cluster "${clusterId}"`, error),
      );
    };
  },
);
