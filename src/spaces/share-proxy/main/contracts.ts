import type { IComputedValue } from "mobx";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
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

/** The place of the share proxy. Nothing until it runs. */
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

/** Whether an agent is there to lead to a cluster. */
export const isAgentConnectedInjectionToken =
  getServiceInjectionToken<
    (cluster: { readonly spaceName: string; readonly clusterId: string }) => Promise<boolean>
  >("is-agent-connected");
