/*
 * Holds what the handlers of the cluster tools share: schema helpers for text arguments, finding a
 * cluster by its ID, connecting it when needed, and counting a call. Handlers look up the cluster
 * first, as connecting does not check that the ID is known.
 */
import * as z from "zod";
import { make } from "#core/container/injectable.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { requestClusterActivationInjectionToken } from "#kube/clusters/contracts.ts";
import {
  type ClusterRecord,
  clusterRecordStatusInjectionToken,
  clusterRecordsInjectionToken,
} from "#kube/clusters/records/contracts.ts";

// What tools about a cluster have in common

export const text = (description: string) => z.string().describe(description);
export const optionalText = (description: string) => z.string().optional().describe(description);

/**
 * Reads the records anew at each call, so clusters added since are found. An unknown ID gives
 * undefined, which callers have to answer themselves.
 */
export const findClusterInjectable = make(
  "find-cluster-for-mcp-tool",
  (di) =>
    (clusterId: string): ClusterRecord | undefined =>
      di
        .inject(clusterRecordsInjectionToken)
        .get()
        .find(({ id }) => id === clusterId),
);

/** Rejects when the cluster can't be connected. */
export const ensureConnectedInjectable = make(
  "ensure-cluster-is-connected-for-mcp-tool",
  (di) => async (clusterId: string) => {
    // A connected cluster is not activated again. In any other state activation is requested and
    // awaited, and its rejection reaches the caller.
    if (di.inject(clusterRecordStatusInjectionToken, clusterId).get() !== "connected") {
      await di.inject(requestClusterActivationInjectionToken)({ clusterId });
    }
  },
);

/** Counts a call of a tool. */
export const tellOfCallInjectable = make(
  "tell-of-mcp-tool-call",
  (di) => (params: { readonly tool: string } & Readonly<Record<string, unknown>>) =>
    di.inject(tellTelemetryInjectionToken)({
      name: "mcp-server",
      action: "tool-called",
      userInteraction: false,
      params,
    }),
);
