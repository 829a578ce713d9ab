import type { IObservableArray } from "mobx";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { ConnectionUpdate } from "#kube/clusters/contracts.ts";

/** Brings a cluster from "disconnected" to a connected state, and back. */
export type ClusterConnection = {
  /** Resolves also when the cluster can't be reached or gives no access: its status tells. */
  readonly ensure: (signal: AbortSignal) => Promise<void>;
  readonly stop: () => Promise<void>;
};

export const clusterConnectionInjectionToken = getInjectionToken2<
  (clusterId: string) => ClusterConnection
>({ id: "cluster-connection", cardinality: "one" })();

/** The messages that windows show while a cluster connects. */
export const clusterConnectionUpdatesInjectionToken = getInjectionToken2<
  (clusterId: string) => IObservableArray<ConnectionUpdate>
>({ id: "cluster-connection-updates", cardinality: "one" })();

/** The SHA-256 digest of that program: `.for("linux").for("x64")` */
export const ostrelK8sProxyBinaryChecksumInjectionToken = getInjectionToken2<() => string>({
  id: "ostrel-k8s-proxy-binary-checksum",
  cardinality: "zero-or-one",
})();
