/*
 * Holds in memory what the user chose for a cluster, with one observable for each preference and
 * cluster id. Two factories make the plain boxes and sets, which start without a value and are
 * neither loaded nor saved here. The kind of Prometheus is the exception, as it goes through the
 * persisted state. The source of metrics wraps its box in methods, because one value has to stand
 * for three modes.
 */
import { type IObservableValue, observable, runInAction } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import type { InjectionToken2 } from "#core/container/injection-token.ts";
import { createObservableSet } from "#core/utilities/reactive/observable-set.ts";
import { ensurePersistenceInjectionToken } from "#kube/clusters/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import {
  clusterAccessibleNamespacesPreferencesInjectionToken,
  clusterDefaultNamespacePreferenceInjectionToken,
  clusterHiddenMetricsPreferenceInjectionToken,
  clusterHttpsProxyPreferenceInjectionToken,
  clusterImagePullSecretPreferenceInjectionToken,
  clusterNodeShellImagePreferenceInjectionToken,
  clusterPrometheusKindInjectionToken,
  clusterPrometheusPreferencesInjectionToken,
  clusterTerminalStartingWorkingDirectoryPreferenceInjectionToken,
  metricsSourceUserPreferenceInjectionToken,
} from "./contracts.ts";

/**
 * The id of the token serves as the id of the injectable too, so a token can be given to one of
 * these factories only once.
 */
const getBoxInjectable = <Value>(
  injectionToken: InjectionToken2<(clusterId: string) => IObservableValue<Value | undefined>>,
  { ensuresPersistence = false } = {},
) =>
  getInjectable({
    id: injectionToken.id,
    injectionToken,
    lifecycle: getKeyedSingletonLifecycle<string>(),
    instantiate: (di, clusterId: string) => {
      // Happens once per cluster, when the box is first injected, so merely reading such a
      // preference marks the cluster for persistence. The id is added in a later microtask, by
      // which time this box exists and can be injected by whoever reacts.
      if (ensuresPersistence) {
        di.inject(ensurePersistenceInjectionToken)(clusterId);
      }

      // Shallow, so only a new value is noticed. To change the port of Prometheus, set a whole new
      // object: writing to the old one would notify nobody.
      return observable.box<Value | undefined>(undefined, { deep: false });
    },
  });

const getSetInjectable = (
  injectionToken: InjectionToken2<
    (clusterId: string) => ReturnType<typeof createObservableSet<string>>
  >,
) =>
  getInjectable({
    id: injectionToken.id,
    injectionToken,
    lifecycle: getKeyedSingletonLifecycle<string>(),
    // The id isn't used in here, but it is the key of the lifecycle, which gives every cluster a
    // set of its own.
    instantiate: (_di, _clusterId: string) => createObservableSet<string>(),
  });

export const clusterDefaultNamespacePreferenceInjectable = getBoxInjectable(
  clusterDefaultNamespacePreferenceInjectionToken,
  { ensuresPersistence: true },
);
export const clusterTerminalStartingWorkingDirectoryPreferenceInjectable = getBoxInjectable(
  clusterTerminalStartingWorkingDirectoryPreferenceInjectionToken,
  { ensuresPersistence: true },
);
export const clusterHttpsProxyPreferenceInjectable = getBoxInjectable(
  clusterHttpsProxyPreferenceInjectionToken,
);
export const clusterNodeShellImagePreferenceInjectable = getBoxInjectable(
  clusterNodeShellImagePreferenceInjectionToken,
);
export const clusterImagePullSecretPreferenceInjectable = getBoxInjectable(
  clusterImagePullSecretPreferenceInjectionToken,
);
export const clusterPrometheusPreferencesInjectable = getBoxInjectable(
  clusterPrometheusPreferencesInjectionToken,
);
export const clusterHiddenMetricsPreferenceInjectable = getSetInjectable(
  clusterHiddenMetricsPreferenceInjectionToken,
);
export const clusterAccessibleNamespacesPreferencesInjectable = getSetInjectable(
  clusterAccessibleNamespacesPreferencesInjectionToken,
);

export const clusterPrometheusKindStateInjectable = getInjectable({
  id: "cluster-prometheus-kind-state",
  injectionToken: clusterPrometheusKindInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // The id is part of the key, so clusters don't overwrite each other: for "a" it is "cluster",
  // "a", "cluster-prometheus-kind". The box passed along holds the value to begin with.
  instantiate: (di, clusterId: string) =>
    di.inject(getPersistedInjectionToken)(
      ["cluster", clusterId, "cluster-prometheus-kind"],
      observable.box("", { deep: false }),
    ),
});

/**
 * Shares its place with the ids of sources, so no source may have this id. The same word stands in
 * the stored file, so changing it would turn a stored "none" into the id of a source.
 */
const none = "none";

/**
 * One box encodes three modes: undefined is automatic, "none" is no metrics, and any other text is
 * the id of a source. The modes therefore exclude each other without further checks.
 */
export const metricsSourceUserPreferenceInjectable = getInjectable({
  id: "metrics-source-user-preference",
  injectionToken: metricsSourceUserPreferenceInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (_di, _clusterId: string) => {
    // Without a value at first, so a cluster is on automatic until something is chosen.
    const selectedId = observable.box<string | undefined>();
    // Brings its own action, so unlike the plain boxes this preference can be set from anywhere.
    const setSelectedId = (id: string | undefined) => runInAction(() => selectedId.set(id));

    return {
      // Gives "none" when no source is wanted, so check isNone before taking the result for the id
      // of a source.
      getSelectedId: () => selectedId.get(),
      setSelectedId,
      // Reads the box at each call, so a computed or an observer that calls it follows later
      // changes.
      isAuto: () => selectedId.get() === undefined,
      setAuto: () => setSelectedId(undefined),
      isNone: () => selectedId.get() === none,
      setNone: () => setSelectedId(none),
    };
  },
});
