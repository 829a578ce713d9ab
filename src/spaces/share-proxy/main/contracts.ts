import type { IComputedValue } from "mobx";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Result } from "#core/utilities/results/result.ts";

// The way of this machine's programs to clusters that others share

/** A cluster of a space, as far as its kubeconfig names it. */
export type SharedCluster = {
  readonly id: string;
  readonly name: string;
  readonly space: { readonly name: string };
};

/** Where the share proxy serves. Its port and its certificate are others after every start. */
export type ShareProxyPlace = {
  readonly port: number;
  /** As PEM text. */
  readonly authority: string;
};

/** Nothing until the proxy runs. */
export const shareProxyPlaceInjectionToken =
  getServiceInjectionToken<IComputedValue<ShareProxyPlace | undefined>>("share-proxy-place");

/** Where the kubeconfigs of shared clusters are. */
export const directoryForSharedKubeconfigsInjectionToken = getServiceInjectionToken<
  Promise<string>
>("directory-for-shared-kubeconfigs");

/** Writes the kubeconfig of a shared cluster, which leads to the proxy. Gives its path. */
export const writeSharedKubeconfigInjectionToken =
  getServiceInjectionToken<(cluster: SharedCluster) => Promise<Result<string, unknown>>>(
    "write-shared-kubeconfig",
  );

/** The ids of the users who are at a shared cluster now. */
export const presentUsersForClusterInjectionToken = getInjectionToken2<
  (clusterId: string) => IComputedValue<readonly string[]>
>({ id: "present-users-for-cluster", cardinality: "one" })();

/** Closes the tunnel of a cluster that the user no longer has. */
export const closeTunnelInjectionToken =
  getServiceInjectionToken<(clusterId: string) => void>("close-tunnel");

/** Whether an agent is there to lead to a cluster. */
export const isAgentConnectedInjectionToken =
  getServiceInjectionToken<
    (cluster: { readonly spaceName: string; readonly clusterId: string }) => Promise<boolean>
  >("is-agent-connected");
