/*
 * Holds the live state of a cluster as separate observables, kept per cluster id. Some values are
 * derived from them: the version, whether the cluster is ready, and whether it is gone.
 * `clusterStateInjectable` gathers six of the observables into one plain snapshot, and
 * `updateClusterStateInjectable` writes such a snapshot back into them. Both rely on an id leading
 * to the same instances wherever it is injected.
 */
import { action, computed, type IObservableValue, observable, when } from "mobx";
import type { Injectable } from "#core/container/alias.ts";
import { getInjectable, getKeyedSingletonLifecycle, provide } from "#core/container/injectable.ts";
import type { InjectionToken2 } from "#core/container/injection-token.ts";
import {
  createObservableSet,
  replaceObservableSet,
} from "#core/utilities/reactive/observable-set.ts";
import { isString } from "#core/utilities/values/guards.ts";
import {
  type ClusterConnectionStatus,
  type ClusterMetadataValue,
  type ClusterState,
  clusterAllowedNamespacesInjectionToken,
  clusterConnectionStatusInjectionToken,
  clusterIsAdminInjectionToken,
  clusterIsGlobalWatchEnabledInjectionToken,
  clusterIsGoneInjectionToken,
  clusterIsReadyInjectionToken,
  clusterKnownResourcesInjectionToken,
  clusterLabelsInjectionToken,
  clusterMetadataInjectionToken,
  clusterResourcesToShowInjectionToken,
  clusterStateInjectionToken,
  clustersInjectionToken,
  clusterVersionInjectionToken,
  updateClusterStateInjectionToken,
  waitForClusterToBeReadyInjectionToken,
} from "./contracts.ts";

/**
 * Registers one instance per cluster for a token and reuses the token's id. `NoInfer` makes the
 * token alone decide the type, so a `create` that returns something else is a type error instead
 * of widening `Instance`.
 */
const getForEachCluster = <Instance>(
  injectionToken: InjectionToken2<(clusterId: string) => Instance>,
  create: () => NoInfer<Instance>,
): Injectable<(clusterId: string) => Instance> =>
  getInjectable({
    id: injectionToken.id,
    injectionToken,
    lifecycle: getKeyedSingletonLifecycle<string>(),
    // The id isn't passed on, as it serves as the key of the lifecycle. `create` must return a new
    // observable on each call, or clusters would share their state.
    instantiate: (_di, _clusterId: string) => create(),
  });

/**
 * Holds the value by reference without converting it. An array in such a box has to be replaced
 * through `set`; changing it in place would notify nobody.
 */
const createBox = <Value>(initial: Value): IObservableValue<Value> =>
  observable.box(initial, { deep: false });

export const clusterConnectionStatusInjectable = getForEachCluster(
  clusterConnectionStatusInjectionToken,
  () => createBox<ClusterConnectionStatus>("disconnected"),
);

/**
 * `undefined` until the first update, which keeps "not told yet" distinct from an empty list.
 */
export const clusterAllowedNamespacesInjectable = getForEachCluster(
  clusterAllowedNamespacesInjectionToken,
  () => createBox<readonly string[] | undefined>(undefined),
);

export const clusterKnownResourcesInjectable = getForEachCluster(
  clusterKnownResourcesInjectionToken,
  () => createObservableSet<string>(),
);

export const clusterResourcesToShowInjectable = getForEachCluster(
  clusterResourcesToShowInjectionToken,
  () => createObservableSet<string>(),
);

export const clusterIsAdminInjectable = getForEachCluster(clusterIsAdminInjectionToken, () =>
  createBox(false),
);

export const clusterIsGlobalWatchEnabledInjectable = getForEachCluster(
  clusterIsGlobalWatchEnabledInjectionToken,
  () => createBox(false),
);

/**
 * Shallow, because a value may itself be a record and is to stay a plain object. Changes within
 * such a record aren't observed; setting its key is.
 */
export const clusterMetadataInjectable = getForEachCluster(clusterMetadataInjectionToken, () =>
  observable.map<string, ClusterMetadataValue>([], { deep: false }),
);

export const clusterLabelsInjectable = getForEachCluster(clusterLabelsInjectionToken, () =>
  observable.map<string, string>(),
);

export const clusterVersionInjectable = getInjectable({
  id: "cluster-version",
  injectionToken: clusterVersionInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const metadata = di.inject(clusterMetadataInjectionToken, clusterId);

    // Metadata values can be of several types, so anything but a string counts as no version:
    // `"v1.30"` is returned as it is, the number `1.3` gives `undefined`.
    return computed(() => {
      const version = metadata.get("version");

      return isString(version) ? version : undefined;
    });
  },
});

export const clusterIsReadyInjectable = getInjectable({
  id: "cluster-is-ready",
  injectionToken: clusterIsReadyInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const status = di.inject(clusterConnectionStatusInjectionToken, clusterId);
    const knownResources = di.inject(clusterKnownResourcesInjectionToken, clusterId);

    // Access alone isn't enough: with `"access-granted"` and no known resources the cluster isn't
    // ready yet. It becomes ready with the first resource and stops being so when the status
    // changes.
    return computed(() => status.get() === "access-granted" && knownResources.size > 0);
  },
});

export const clusterIsGoneInjectable = getInjectable({
  id: "cluster-is-gone",
  injectionToken: clusterIsGoneInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const clusters = di.inject(clustersInjectionToken);
    const status = di.inject(clusterConnectionStatusInjectionToken, clusterId);
    // Lives outside the computed to outlast its evaluations. It needn't be observable, since it
    // changes solely along with `isThere`, which the computed already follows.
    let hasBeenThere = false;

    return computed(() => {
      // Must be read on each evaluation, so that the computed has seen the cluster while it was in
      // the list.
      const isThere = clusters.get().some(([id]) => id === clusterId);
      hasBeenThere ||= isThere;

      // Where it was the only one, its kubeconfig may just be being written anew. Main waits before it disconnects.
      const isLastGone = hasBeenThere && status.get() === "disconnected";

      // For the id `a`: with `b` alone in the list, `a` is gone at once. With an empty list it
      // isn't gone if it was never seen, as the list may not have arrived. If it was seen, it
      // counts as gone once its status is `"disconnected"`.
      return !isThere && (clusters.get().length > 0 || isLastGone);
    });
  },
});

export const waitForClusterToBeReadyInjectable = provide(
  waitForClusterToBeReadyInjectionToken,
  (di) => async (clusterId: string) => {
    const isReady = di.inject(clusterIsReadyInjectionToken, clusterId);

    // Resolves without delay if the cluster is ready already. There is no timeout, so the promise
    // stays pending for as long as the cluster doesn't become ready.
    await when(() => isReady.get());
  },
);

/**
 * The reading half of the pair with `updateClusterStateInjectable`. A field added to
 * `ClusterState` has to be handled in both, or it gets lost between them. Metadata and labels
 * aren't part of the snapshot.
 */
export const clusterStateInjectable = getInjectable({
  id: "cluster-state",
  injectionToken: clusterStateInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const allowedNamespaces = di.inject(clusterAllowedNamespacesInjectionToken, clusterId);
    const knownResources = di.inject(clusterKnownResourcesInjectionToken, clusterId);
    const resourcesToShow = di.inject(clusterResourcesToShowInjectionToken, clusterId);
    const status = di.inject(clusterConnectionStatusInjectionToken, clusterId);
    const isAdmin = di.inject(clusterIsAdminInjectionToken, clusterId);
    const isGlobalWatchEnabled = di.inject(clusterIsGlobalWatchEnabledInjectionToken, clusterId);

    // The sets are spread into arrays, which makes the snapshot independent of later changes and
    // lets the computed follow their items. A change to any of the six yields a new snapshot.
    return computed(
      (): ClusterState => ({
        allowedNamespaces: allowedNamespaces.get(),
        knownResources: [...knownResources],
        resourcesToShow: [...resourcesToShow],
        status: status.get(),
        isAdmin: isAdmin.get(),
        isGlobalWatchEnabled: isGlobalWatchEnabled.get(),
      }),
    );
  },
});

/**
 * Takes over a whole snapshot and not a difference: what the given state lacks is removed from the
 * sets.
 */
export const updateClusterStateInjectable = getInjectable({
  id: "update-cluster-state",
  injectionToken: updateClusterStateInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) =>
    action((state: ClusterState) => {
      di.inject(clusterAllowedNamespacesInjectionToken, clusterId).set(state.allowedNamespaces);
      replaceObservableSet(
        di.inject(clusterResourcesToShowInjectionToken, clusterId),
        state.resourcesToShow,
      );
      replaceObservableSet(
        di.inject(clusterKnownResourcesInjectionToken, clusterId),
        state.knownResources,
      );
      di.inject(clusterIsAdminInjectionToken, clusterId).set(state.isAdmin);
      di.inject(clusterIsGlobalWatchEnabledInjectionToken, clusterId).set(
        state.isGlobalWatchEnabled,
      );
      di.inject(clusterConnectionStatusInjectionToken, clusterId).set(state.status);
    }),
});
