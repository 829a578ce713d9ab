/*
 * Turns a kind and a choice of namespaces into a watched list that its callers share. A source is
 * a store, the means to keep it current and the view that watchResources gives of both. For each
 * cluster the sources are kept by their options, and the other injectables only put the question
 * in another form, by definition or by class, before they arrive at the same sources. Sharing goes
 * by identity for the class and for the value that gives the namespaces, so callers have to pass
 * the same ones again.
 */
import { isEqual } from "es-toolkit";
import { computed, observable } from "mobx";
import {
  getInjectable,
  getInjectable2,
  getKeyedSingletonLifecycle,
} from "#core/container/injectable.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import {
  createKubeObjectClass,
  type KubeResourceDefinition,
} from "#kube/api/create-kube-object-class.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { createKubeApiForClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { keepStore } from "#kube/stores/keep-store.ts";
import { NamespacedKubeObjectStore } from "#kube/stores/namespaced-store.ts";
import { storeDependenciesInjectable } from "#kube/stores/store-dependencies.ts";
import { storeKeepingInjectable } from "#kube/stores/subscribing.ts";
import {
  kubernetesNamespacedResourcesForClusterInjectionToken,
  kubernetesNonNamespacedResourcesForClusterInjectionToken,
  kubernetesResourcesForClusterInjectionToken,
  type SourceOptions,
  type WatchedResources,
  watchKubernetesResourcesForClusterInjectionToken,
} from "./contracts.ts";
import { watchResources } from "./watch-resources.ts";

/** Makes a source that is shared with nobody. */
export const createResourceSourceInjectable = getInjectable({
  id: "create-resource-source",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const createKubeApi = di.inject(createKubeApiForClusterInjectionToken);

    return ({ KubeClass, namespaces, apiOptions, ...selectors }: SourceOptions) => {
      // The empty text stands for the whole cluster.
      const selectedNamespaces = computed(() => {
        const selected = namespaces?.get() ?? [];

        // No choice and an empty one come to the same: [] becomes [""], while ["a", "b"] stays as
        // it is.
        return selected.length > 0 ? selected : [""];
      });

      const store = new NamespacedKubeObjectStore(
        {
          ...di.inject(storeDependenciesInjectable, clusterId),
          selectedNamespaces,
          // Stands after the spread, as selectedNamespaces does, so that it wins over a value of
          // the same name from there.
          isLoadingAll: () => false,
        },
        createKubeApi(clusterId, KubeClass, undefined, apiOptions),
        { ...selectors, watchEventsUpdaterDelay: 100 },
      );

      // The store and its keeper get the same selectedNamespaces, so what is fetched and what is
      // selected can't drift apart. The map of failures is new for each source and tells nothing
      // to others.
      const subscribe = keepStore(store, {
        ...di.inject(storeKeepingInjectable, clusterId),
        namespacesToFetch: selectedNamespaces,
        failures: observable.map([], { deep: false }),
        longestUselessness: 0,
      });

      return watchResources(store, subscribe);
    };
  },
});

/**
 * The options are kept beside the source since they are what it is found by.
 */
type Source = { readonly options: SourceOptions; readonly watched: WatchedResources };

export const kubernetesNamespacedResourcesForClusterInjectable = getInjectable({
  id: "kubernetes-namespaced-resources-for-cluster",
  injectionToken: kubernetesNamespacedResourcesForClusterInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const createSource = di.inject(createResourceSourceInjectable, clusterId);
    // A WeakMap takes only objects as keys, so this one stands for all questions without
    // namespaces. It lives as long as the function below, and so do the sources under it.
    const wholeCluster = {};
    // Nobody can ask again for the same once the value that gives the namespaces is gone.
    const sourcesByNamespaces = new WeakMap<object, Source[]>();

    const watched = <SomeObject extends KubeObject>(options: SourceOptions<SomeObject>) => {
      const sources = getOrInsertWith(
        sourcesByNamespaces,
        options.namespaces ?? wholeCluster,
        () => [],
      );
      // Two computed values with equal names are still two keys, and so lead to two sources.
      // Within one key, the few options are compared one after another.
      let source = sources.find((known) => isSame(known.options, options));

      if (!source) {
        // This loads nothing yet, since a source begins only when it is observed or started. Its
        // options refer to the key of the map, which doesn't keep that key alive in a WeakMap.
        source = { options, watched: createSource(options) };
        sources.push(source);
      }

      // The list holds sources of many kinds, so the type of the items is lost in it. The cast
      // holds because isSame has compared the class.
      return source.watched as unknown as WatchedResources<SomeObject>;
    };

    // Called as a function it gives only the loadable. Who also needs start or whenListed takes
    // the property.
    return Object.assign(
      <SomeObject extends KubeObject>(options: SourceOptions<SomeObject>) =>
        watched(options).loadable,
      { watched },
    );
  },
});

/**
 * The namespaces are missing here because they have already chosen the list that is searched. Any
 * other option that changes what is loaded has to be compared, or two different questions would
 * get one source.
 */
const isSame = (left: SourceOptions, right: SourceOptions) =>
  left.KubeClass === right.KubeClass &&
  isEqual(
    [left.apiOptions, left.fieldSelector, left.labelSelector],
    [right.apiOptions, right.fieldSelector, right.labelSelector],
  );

/**
 * Belongs to the module, so all clusters share the classes. The key is text because definitions
 * may be made anew for each call: equal ones give the same text and so the same class, without
 * which isSame would never find the source again.
 */
const classesByDefinition = new Map<string, ReturnType<typeof createKubeObjectClass>>();

/** Sources are shared by their class, so each definition has one. */
const getClass = ({ kind, apiBase, namespaced }: KubeResourceDefinition) =>
  getOrInsertWith(classesByDefinition, JSON.stringify([kind, apiBase, namespaced]), () =>
    createKubeObjectClass({ kind, apiBase, namespaced }),
  );

export const watchKubernetesResourcesForClusterInjectable = getInjectable2({
  id: "watch-kubernetes-resources-for-cluster",
  injectionToken: watchKubernetesResourcesForClusterInjectionToken,
  consumptions: [kubernetesNamespacedResourcesForClusterInjectionToken],
  // Without namespaces the key is left out, and the question falls under wholeCluster.
  instantiate: (di) => () => (clusterId) => (definition, namespaces) =>
    di
      .inject(kubernetesNamespacedResourcesForClusterInjectionToken)(clusterId)
      .watched({ KubeClass: getClass(definition), ...(namespaces && { namespaces }) }),
});

export const kubernetesResourcesForClusterInjectable = getInjectable({
  id: "kubernetes-resources-for-cluster",
  injectionToken: kubernetesResourcesForClusterInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const watch = di.inject(watchKubernetesResourcesForClusterInjectionToken)(clusterId);

    return (definition, namespaces) => watch(definition, namespaces).loadable;
  },
});

export const kubernetesNonNamespacedResourcesForClusterInjectable = getInjectable({
  id: "kubernetes-non-namespaced-resources-for-cluster",
  injectionToken: kubernetesNonNamespacedResourcesForClusterInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const getResources = di.inject(
      kubernetesNamespacedResourcesForClusterInjectionToken,
      clusterId,
    );

    // Shares its source with each question for the same class and equal apiOptions that names no
    // namespaces either.
    return (KubeClass, apiOptions) =>
      getResources({ KubeClass, ...(apiOptions && { apiOptions }) });
  },
});
