import { applicationFeature } from "#core/application/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { withAutoDisposeFeature } from "#core/graceful-close/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { clusterSourceFeature } from "#kube/clusters/records/feature.ts";
import { clusterManagerFeature } from "../feature.ts";
import * as connectCluster from "./connect-cluster.ts";
import * as followStates from "./follow-states.ts";
import * as lists from "./lists.ts";
import * as requests from "./requests.ts";

/** Lets a window know how each cluster is, and connect it. */
export const clusterStateFeature = getFeature({
  id: "cluster-state",
  register: (di) => registerInjectablesFromModules(di, [connectCluster, followStates, lists]),
  dependencies: [
    applicationFeature,
    clusterCommonFeature,
    clusterSourceFeature,
    withAutoDisposeFeature,
  ],
});

/** Has main do what a window asks of clusters. */
export const clusterManagerRendererFeature = getFeature({
  id: "cluster-manager-renderer",
  register: (di) => registerInjectablesFromModules(di, [requests]),
  dependencies: [clusterManagerFeature],
});
