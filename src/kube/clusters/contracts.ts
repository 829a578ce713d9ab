import type { IComputedValue, IObservableValue, ObservableMap, ObservableSet } from "mobx";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import {
  getComputedChannel,
  getMessageChannel,
  getRequestChannel,
} from "#core/messaging/contracts.ts";

// What every process knows of a cluster. Each value exists for every id, also for one that no cluster has.

export type ClusterConnectionStatus =
  "disconnected" | "connecting" | "access-granted" | "access-denied" | "offline" | "error";

export const clusterConnectionStatusInjectionToken = getInjectionToken2<
  (clusterId: string) => IObservableValue<ClusterConnectionStatus>
>({ id: "cluster-connection-status", cardinality: "one" })();

/** The namespaces that the user has access to, once that is known. */
export const clusterAllowedNamespacesInjectionToken = getInjectionToken2<
  (clusterId: string) => IObservableValue<readonly string[] | undefined>
>({ id: "cluster-allowed-namespaces", cardinality: "one" })();

/** Everything that the cluster serves, as API strings: "/api/pods", "/apis/apps/deployments". */
export const clusterKnownResourcesInjectionToken = getInjectionToken2<
  (clusterId: string) => ObservableSet<string>
>({ id: "cluster-known-resources", cardinality: "one" })();

/** The part of a cluster's resources that the user may see. */
export const clusterResourcesToShowInjectionToken = getInjectionToken2<
  (clusterId: string) => ObservableSet<string>
>({ id: "cluster-resources-show", cardinality: "one" })();

export const clusterIsAdminInjectionToken = getInjectionToken2<
  (clusterId: string) => IObservableValue<boolean>
>({ id: "cluster-is-admin", cardinality: "one" })();

/** Whether the user may watch every resource of all namespaces at once. */
export const clusterIsGlobalWatchEnabledInjectionToken = getInjectionToken2<
  (clusterId: string) => IObservableValue<boolean>
>({ id: "cluster-is-global-watch-enabled", cardinality: "one" })();

type PlainValue = string | number | boolean;

export type ClusterMetadataValue = PlainValue | Readonly<Record<string, PlainValue>>;

/** Facts about the cluster itself, such as its "version". They are kept from one start to the next. */
export const clusterMetadataInjectionToken = getInjectionToken2<
  (clusterId: string) => ObservableMap<string, ClusterMetadataValue>
>({ id: "cluster-metadata", cardinality: "one" })();

export const clusterLabelsInjectionToken = getInjectionToken2<
  (clusterId: string) => ObservableMap<string, string>
>({ id: "cluster-Labels", cardinality: "one" })();

/** "v1.31.9" */
export const clusterVersionInjectionToken = getInjectionToken2<
  (clusterId: string) => IComputedValue<string | undefined>
>({ id: "cluster-version", cardinality: "one" })();

/** Whether the user has access, and it is known to what. */
export const clusterIsReadyInjectionToken = getInjectionToken2<
  (clusterId: string) => IComputedValue<boolean>
>({ id: "cluster-is-ready", cardinality: "one" })();

/** Waits for as long as it takes. */
export const waitForClusterToBeReadyInjectionToken = getServiceInjectionToken<
  (clusterId: string) => Promise<void>
>("wait-for-cluster-to-be-ready");

/** The state of a cluster, as main tells it to windows. */
export type ClusterState = {
  readonly allowedNamespaces: readonly string[] | undefined;
  readonly knownResources: readonly string[];
  readonly resourcesToShow: readonly string[];
  readonly status: ClusterConnectionStatus;
  readonly isAdmin: boolean;
  readonly isGlobalWatchEnabled: boolean;
};

export const clusterStateInjectionToken = getInjectionToken2<
  (clusterId: string) => IComputedValue<ClusterState>
>({ id: "cluster-state", cardinality: "one" })();

export const updateClusterStateInjectionToken = getInjectionToken2<
  (clusterId: string) => (state: ClusterState) => void
>({ id: "update-cluster-state", cardinality: "one" })();

/** Where a cluster's credentials are. */
export type KubeconfigContext = {
  readonly kubeConfigPath: string;
  readonly contextName: string;
};

export const clustersInjectionToken =
  getServiceInjectionToken<
    IComputedValue<readonly (readonly [clusterId: string, KubeconfigContext])[]>
  >("clusters");

/** Whether a cluster is gone, for what was kept of it. It is not gone while the catalog still has to be read. */
export const clusterIsGoneInjectionToken = getInjectionToken2<
  (clusterId: string) => IComputedValue<boolean>
>({ id: "cluster-is-gone", cardinality: "one" })();

export const clusterInjectionToken = getInjectionToken2<
  (clusterId: string) => IComputedValue<KubeconfigContext | undefined>
>({ id: "cluster", cardinality: "one" })();

/** The clusters that something is kept of, in the order in which they were first known. */
export const knownClustersForPersistenceInjectionToken =
  getServiceInjectionToken<ObservableSet<string>>("known-clusters");

/** Has something kept of a cluster. */
export const ensurePersistenceInjectionToken =
  getServiceInjectionToken<(clusterId: string) => void>("ensure-persistence");

/** Every change of this number means that watches are to begin anew. */
export const reestablishWatchesSignalInjectionToken = getServiceInjectionToken<
  IObservableValue<number>
>("reestablish-watches-signal");

export const bumpReestablishWatchesSignalInjectionToken = getServiceInjectionToken<() => void>(
  "bump-reestablish-watches-signal",
);

export type ClusterActivation = {
  readonly clusterId: string;
  /** Starts the connection over, even when there is one. */
  readonly force?: boolean;
};

/** Connects a cluster. In main it has access once this resolves; windows watch its status for that. */
export const requestClusterActivationInjectionToken = getServiceInjectionToken<
  (activation: ClusterActivation) => Promise<void>
>("request-cluster-activation-token");

export const requestClusterDeactivationInjectionToken = getServiceInjectionToken<
  (clusterId: string) => Promise<void>
>("request-cluster-deactivation-token");

/** Finds out anew what the user may see in a connected cluster. */
export const requestRefreshClusterAccessibilityAndMetadata = getServiceInjectionToken<
  (clusterId: string) => Promise<void>
>("request-refresh-cluster-accessibility-and-metadata");

/** Gives the version by which kubectl is chosen for a cluster. */
export const requestKubectlVersionInjectionToken = getInjectionToken2<
  (clusterId: string) => () => Promise<string | undefined>
>({ id: "request-kubectl-version", cardinality: "one" })();

// What main and windows tell each other

export const activateClusterChannel = getRequestChannel<ClusterActivation>("activate-cluster");
export const deactivateClusterChannel = getRequestChannel<string>("deactivate-cluster");
export const refreshClusterAccessibilityAndMetadataChannel = getRequestChannel<string>(
  "refresh-cluster-accessibility-and-metadata",
);
export const kubectlVersionChannel = getRequestChannel<string, string | undefined>(
  "kubectl-version-channel",
);

/** Carries the id of a cluster whose namespaces the user may not list, while none are configured. */
export const clusterListNamespaceForbiddenChannel = getMessageChannel<string>(
  "cluster-list-namespace-forbidden",
);

export type StateOfCluster = { readonly clusterId: string; readonly state: ClusterState };

export const clusterStateSyncChannel = getMessageChannel<StateOfCluster>("cluster-state-sync");
export const initialClusterStatesChannel = getRequestChannel<void, readonly StateOfCluster[]>(
  "initial-cluster-state-sync",
);

/** A step on the way to a connected cluster, as the user reads it. */
export type ConnectionUpdate = { readonly level: "info" | "error"; readonly message: string };

/** The argument is a cluster's id. */
export const clusterConnectionUpdatesChannel = getComputedChannel<
  readonly ConnectionUpdate[],
  string
>("cluster-connection-updates");

/** "ostrel.localhost:41234" names no cluster, "<id>.ostrel.localhost:41234" names one. */
export const getClusterIdFromHost = (host: string): string | undefined =>
  host.split(":", 1)[0]?.split(".").at(-3);
