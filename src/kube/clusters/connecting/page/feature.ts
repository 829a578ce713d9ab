/*
 * Bundles the modules of this folder into two features. The first registers the requests to main
 * and the telemetry of discovered clusters; the second adds connecting, disconnecting, states and
 * lists. The second depends on the first, so whoever takes the state of clusters gets the requests
 * too.
 */
import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { withAutoDisposeFeature } from "#core/graceful-close/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { clusterSourceFeature } from "#kube/clusters/records/feature.ts";
import { entityAggregatorFeature } from "#kube/entities/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { clusterManagerFeature } from "../feature.ts";
import * as connectCluster from "./connect-cluster.ts";
import * as disconnectClusters from "./disconnect-clusters.ts";
import * as discoveredClusters from "./discovered-clusters.ts";
import * as failedConnections from "./failed-connections.ts";
import * as followStates from "./follow-states.ts";
import * as lists from "./lists.ts";
import * as requests from "./requests.ts";

/** Passes to main what a window asks of clusters. */
export const clusterManagerRendererFeature = getFeature({
  id: "cluster-manager-renderer",
  // Importing a module registers nothing by itself: its injectables reach the container only when
  // the module stands in such a list, and only if it exports them.
  register: (di) => registerInjectablesFromModules(di, [discoveredClusters, requests]),
  dependencies: [clusterManagerFeature, clusterSourceFeature, persistedStateFeature],
});

/** Lets a window know how each cluster is, and connect it. */
export const clusterStateFeature = getFeature({
  id: "cluster-state",
  // A new module here may inject tokens that other features implement; those features belong in
  // the dependencies below, as `computedChannelFeature` does for the channel that
  // `failedConnections` follows.
  register: (di) =>
    registerInjectablesFromModules(di, [
      connectCluster,
      disconnectClusters,
      failedConnections,
      followStates,
      lists,
    ]),
  dependencies: [
    clusterManagerRendererFeature,
    applicationFeature,
    clusterCommonFeature,
    clusterSourceFeature,
    computedChannelFeature,
    entityAggregatorFeature,
    withAutoDisposeFeature,
  ],
});
