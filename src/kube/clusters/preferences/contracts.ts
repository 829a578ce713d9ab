import type { IObservableValue, ObservableSet } from "mobx";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type {
  PersistentStorage,
  PersistentStorageMigration,
} from "#storage/configuration-stores/contracts.ts";
import type { Persisted } from "#storage/persisted-state/contracts.ts";

// What the user chooses for each cluster, the same in every process. Change it in actions:
// `runInAction(() => di.inject(clusterDefaultNamespacePreferenceInjectionToken, clusterId).set("shop"))`.

type TextBox = IObservableValue<string | undefined>;

const getTextToken = (id: string) =>
  getInjectionToken2<(clusterId: string) => TextBox>({ id, cardinality: "one" })();

const getSetToken = (id: string) =>
  getInjectionToken2<(clusterId: string) => ObservableSet<string>>({ id, cardinality: "one" })();

/** The namespace of programs that name none, in place of the kubeconfig's own. */
export const clusterDefaultNamespacePreferenceInjectionToken = getTextToken(
  "cluster-default-namespace-preference",
);

/** The folder in which the cluster's terminals start. */
export const clusterTerminalStartingWorkingDirectoryPreferenceInjectionToken = getTextToken(
  "cluster-terminal-starting-working-directory-preference",
);

/** The address of a proxy. */
export const clusterHttpsProxyPreferenceInjectionToken = getTextToken(
  "cluster-https-proxy-preference",
);

export const clusterNodeShellImagePreferenceInjectionToken = getTextToken(
  "cluster-node-shell-image-preference",
);

export const clusterImagePullSecretPreferenceInjectionToken = getTextToken(
  "cluster-image-pull-secret-preference",
);

/** The kinds of things whose charts are hidden, out of `clusterMetricsResourceTypes`. */
export const clusterHiddenMetricsPreferenceInjectionToken = getSetToken(
  "cluster-hidden-metrics-preference",
);

/** Where the user may not list namespaces: those to go by. */
export const clusterAccessibleNamespacesPreferencesInjectionToken = getSetToken(
  "cluster-accessible-namespaces-preferences",
);

export type PrometheusSettings = {
  readonly namespace: string;
  readonly service: string;
  readonly port: number;
};

export type PrometheusPreferences = {
  readonly kind: string;
  readonly settings: PrometheusSettings | undefined;
};

export const clusterPrometheusPreferencesInjectionToken = getInjectionToken2<
  (clusterId: string) => IObservableValue<PrometheusPreferences | undefined>
>({ id: "cluster-prometheus-preferences", cardinality: "one" })();

/** The kind of Prometheus that was chosen last. It is kept also without settings. */
export const clusterPrometheusKindInjectionToken = getInjectionToken2<
  (clusterId: string) => Persisted<IObservableValue<string>>
>({ id: "cluster-prometheus-kind-token", cardinality: "one" })();

/** Where metrics come from: a named source, none, or what is found by itself. */
export type MetricsSourcePreference = {
  readonly getSelectedId: () => string | undefined;
  readonly setSelectedId: (id: string | undefined) => void;
  readonly isAuto: () => boolean;
  readonly setAuto: () => void;
  readonly isNone: () => boolean;
  readonly setNone: () => void;
};

export const metricsSourceUserPreferenceInjectionToken = getInjectionToken2<
  (clusterId: string) => MetricsSourcePreference
>({ id: "metrics-source-user-preference", cardinality: "one" })();

export const clusterMetricsResourceTypes = [
  "Cluster",
  "Node",
  "Pod",
  "Deployment",
  "StatefulSet",
  "Container",
  "Ingress",
  "PersistentVolumeClaim",
  "ReplicaSet",
  "DaemonSet",
  "Job",
  "Namespace",
] as const;

export const defaultNodeShellImage = "docker.io/alpine:3.19";
export const defaultWindowsNodeShellImage = "mcr.microsoft.com/windows/servercore:ltsc2022";

/** The file in which all of it is kept. */
export const clustersPersistentStorageInjectionToken = getServiceInjectionToken<
  Promise<PersistentStorage>
>("clusters-persistent-storage");

/** Migrations of that file. */
export const clusterStoreMigrationInjectionToken = getInjectionToken2<
  () => PersistentStorageMigration
>({ id: "cluster-store-migration", cardinality: "zero-or-many" })();
