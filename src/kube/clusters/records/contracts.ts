import type { IComputedValue } from "mobx";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";

/** How a cluster is connected, in the words of the catalog. `ClusterConnectionStatus` has those of the connection. */
export type ClusterRecordStatus =
  "connected" | "connecting" | "auth-error" | "connection-error" | "disconnected";

/** A context of a kubeconfig that the catalog has, wherever it comes from. */
export type ClusterRecord = {
  readonly id: string;
  readonly name: string;
  readonly contextName: string;
  readonly kubeconfigFilePath: string;
  /** See `ClusterContextSpec`. */
  readonly origin?: string | undefined;
  readonly connectionStatusPhase: ClusterRecordStatus | undefined;
};

/** All clusters, in the order of the catalog. */
export const clusterRecordsInjectionToken =
  getServiceInjectionToken<IComputedValue<readonly ClusterRecord[]>>("clusters");

export const clusterRecordInjectionToken = getInjectionToken2<
  (clusterId: string) => IComputedValue<ClusterRecord | undefined>
>({ id: "cluster", cardinality: "one" })();

export const clusterRecordStatusInjectionToken = getInjectionToken2<
  (clusterId: string) => IComputedValue<ClusterRecordStatus>
>({ id: "cluster-connection-status", cardinality: "one" })();

/** Whether connecting it makes sense, as it is neither connected nor about to be. */
export const isClusterConnectableInjectionToken = getInjectionToken2<
  (clusterId: string) => IComputedValue<boolean>
>({ id: "is-cluster-connectable", cardinality: "one" })();

export const isClusterConnectedInjectionToken = getInjectionToken2<
  (clusterId: string) => IComputedValue<boolean>
>({ id: "is-cluster-connected", cardinality: "one" })();

/** The folder of the clusters of one source in the catalog. */
export const clusterSourceKind = "ClusterSource";

/** Clusters that a feature of windows has found. The catalog shows them in a folder of this name. */
export type ClusterSource = {
  readonly name: string;
  /** `undefined` while it is still looking. */
  readonly clusters: IComputedValue<readonly ClusterDescription[] | undefined>;
};

export type ClusterDescription = {
  /** Unique within the source, and the same after a restart. */
  readonly id: string;
  readonly name: string;
  readonly kubeconfigFilePath: string;
  readonly contextName: string;
};

export const clusterSourceInjectionToken = getInjectionToken2<() => ClusterSource>({
  id: "cluster-source-injection-token",
  cardinality: "zero-or-many",
})();
