import type { IComputedValue, ObservableSet } from "mobx";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getMessageChannel, getRequestChannel } from "#core/messaging/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import type { Persisted } from "#storage/persisted-state/contracts.ts";

// How features work with clusters. Each of these does its work as it is injected: they wait until the
// clusters in question are known.

type Ids = readonly string[];

const getListTokens = (id: string) => ({
  now: getServiceInjectionToken<Promise<Ids>>(id),
  reactive: getServiceInjectionToken<Promise<IComputedValue<Ids>>>(`${id}-reactive`),
});

const all = getListTokens("all-clusters");
const connected = getListTokens("connected-clusters");
const nonConnected = getListTokens("non-connected-clusters");

export const allClustersInjectionToken = all.now;
export const allClustersReactiveInjectionToken = all.reactive;
export const connectedClustersInjectionToken = connected.now;
export const connectedClustersReactiveInjectionToken = connected.reactive;
export const nonConnectedClustersInjectionToken = nonConnected.now;
export const nonConnectedClustersReactiveInjectionToken = nonConnected.reactive;

export const clusterIsConnectedInjectionToken = getInjectionToken2<
  (clusterId: string) => Promise<boolean>
>({ id: "cluster-is-connected", cardinality: "one" })();

export const clusterIsConnectedReactiveInjectionToken = getInjectionToken2<
  (clusterId: string) => Promise<IComputedValue<boolean>>
>({ id: "cluster-is-connected-reactive", cardinality: "one" })();

/**
 * Resolves once the cluster is connected, and rejects if it could not be. With `force` an existing
 * connection is made anew. In windows:
 *
 *     const connectCluster = di.injectFactory(connectClusterInjectionToken);
 *     await connectCluster(clusterId);
 */
export const connectClusterInjectionToken = getInjectionToken2<
  (clusterId: string, options?: { readonly force?: boolean }) => Promise<void>
>({ id: "connect-cluster", cardinality: "one" })();

/** Resolves once the cluster is disconnected. Only in windows, as are the next three. */
export const disconnectClusterInjectionToken =
  getServiceInjectionToken<Promise<(clusterId: string) => Promise<void>>>("disconnect-cluster");

/** Disconnects all clusters below an entity of the catalog, by its uid. */
export const disconnectClustersForEntityInjectionToken = getServiceInjectionToken<
  Promise<(entityUid: string) => Promise<Result<void>>>
>("disconnect-clusters-for-entity");

/** Connects a cluster where nobody waits for it. What comes of it shows in the cluster's status. */
export const connectClusterInApplicationWindowInjectionToken = getInjectionToken2<
  () => (clusterId: string) => void
>({ id: "connect-cluster-in-application-window", cardinality: "zero-or-one" })();

/** Tells why the last connection of a cluster failed, if it did. */
export const whyClusterCouldNotConnectInjectionToken = getInjectionToken2<
  () => (clusterId: string) => IComputedValue<string | undefined>
>({ id: "why-cluster-could-not-connect", cardinality: "zero-or-one" })();

/** The reason of a failed connection for the user: what the server, or the way to it, has answered. */
export const getReasonOfFailedConnectionInjectionToken = getServiceInjectionToken<
  (clusterId: string, error: unknown) => Promise<string>
>("get-reason-of-failed-connection");

export const unknownClusterErrorName = "UnknownClusterError";

/** Rejects with an error of that name for an id that no cluster has. */
export const expectKnownClusterInjectionToken = getInjectionToken2<
  (clusterId: string) => Promise<void>
>({ id: "expect-known-cluster", cardinality: "one" })();

/** Called in every process when a cluster has become connected. */
export const onClusterConnectedInjectionToken = getInjectionToken2<
  () => MaybePromise<(clusterId: string) => unknown>
>({ id: "on-cluster-connected", cardinality: "zero-or-many" })();

export const onClusterConnectedChannel = getMessageChannel<string>("on-cluster-connected");

export const emitClusterConnectedInjectionToken =
  getServiceInjectionToken<(clusterId: string) => void>("emit-cluster-connected");

/** Told to every process when another cluster has taken over the place of a connected one, which ends the connection. */
export const clusterIsReplacedChannel = getMessageChannel<string>("cluster-is-replaced");

/** What users, and programs that go on, are told then. */
export const clusterIsReplaced =
  "Another cluster answers now in the place of the one that was connected. Connect again to work with it.";

/** Called in main before a cluster is disconnected for good, to end what runs there. It is waited for. */
export const beforeClusterDisconnectsInjectionToken = getInjectionToken2<
  () => (clusterId: string) => Promise<void>
>({ id: "before-cluster-disconnects", cardinality: "zero-or-many" })();

/** Gives the path of a kubeconfig by which programs reach the cluster as the application does. */
export const ensureKubeconfigFileInjectionToken = getInjectionToken2<
  (clusterId: string) => (options: { readonly signal: AbortSignal }) => Promise<Result<string>>
>({ id: "ensure-kubeconfig-file", cardinality: "one" })();

export const ensureKubeconfigFileChannel = getRequestChannel<
  { readonly clusterId: string },
  Result<string>
>("ensure-kubeconfig-file-channel");

/** The clusters whose objects are in view. Main connects those of the last run while the window still opens. */
export const clustersInViewInjectionToken =
  getServiceInjectionToken<Persisted<ObservableSet<string>>>("clusters-in-view");
