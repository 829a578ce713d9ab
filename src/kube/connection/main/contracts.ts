import type { Agent } from "node:https";
import type { IObservableArray } from "mobx";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { Certificate } from "#desktop/main/pages/server-key.ts";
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

/** What windows show while a cluster connects. */
export const clusterConnectionUpdatesInjectionToken = getInjectionToken2<
  (clusterId: string) => IObservableArray<ConnectionUpdate>
>({ id: "cluster-connection-updates", cardinality: "one" })();

/** Where requests for a cluster go. What answers there adds the user's credentials. */
export type ApiTarget = {
  readonly port: number;
  /** Comes before every path. */
  readonly prefix: string;
  readonly agent: Agent;
};

/** The program that adds the user's credentials to requests for a cluster. It starts with the first one. */
export type KubeAuthProxyServer = {
  /** The signal ends the waiting only. */
  readonly getApiTarget: (signal: AbortSignal) => Promise<Result<ApiTarget>>;
  /** Rejects with whatever keeps it from starting. */
  readonly restart: (signal: AbortSignal) => Promise<void>;
  readonly stop: () => Promise<void>;
};

export const kubeAuthProxyServerInjectionToken = getInjectionToken2<
  (clusterId: string) => KubeAuthProxyServer
>({ id: "kube-auth-proxy-server", cardinality: "one" })();

/** By this one, all such programs are known to us. */
export const certificateOfKubeAuthProxiesInjectionToken = getInjectionToken2<
  () => Promise<Certificate>
>({ id: "certificate-of-kube-auth-proxies", cardinality: "one" })();

/** The SHA-256 digest of that program: `.for("linux").for("x64")` */
export const ostrelK8sProxyBinaryChecksumInjectionToken = getInjectionToken2<() => string>({
  id: "ostrel-k8s-proxy-binary-checksum",
  cardinality: "zero-or-one",
})();
