/*
 * Gives each cluster its API manager, and with it an API for each resource that discovery finds.
 * Discovery begins once the cluster has known resources and is repeated until it succeeds; its
 * result becomes APIs that are made once and kept. The manager joins them with the built-in APIs
 * and stores, and makes stores for custom resources on demand.
 */
import { computed } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { computedInjectManySettledInjectionToken } from "#core/container/reactive/computed-inject-many-settled.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { kubeApiInjectionToken } from "#kube/api/contracts.ts";
import { createKubeObjectClass } from "#kube/api/create-kube-object-class.ts";
import type { KubeApi } from "#kube/api/kube-api.ts";
import { toResourcePath } from "#kube/api/paths.ts";
import { nextWatchRetryDelay } from "#kube/api/watch.ts";
import {
  clusterKnownResourcesInjectionToken,
  waitForClusterToBeReadyInjectionToken,
} from "#kube/clusters/contracts.ts";
import {
  type ApiResource,
  createApiLink,
  discoverApiResourcesInjectionToken,
} from "#kube/discovery/contracts.ts";
import { createKubeApiForClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { ApiManagerImpl } from "./api-manager.ts";
import {
  apiManagerInjectionToken,
  clustersInUseInjectionToken,
  kubeObjectStoreInjectionToken,
  kubeObjectStoreLifecycle,
  type StoreParameter,
} from "./contracts.ts";
import {
  NamespacedCustomResourceStore,
  NonNamespacedCustomResourceStore,
} from "./custom-resource-stores.ts";
import {
  namespacedStoreDependenciesInjectable,
  storeDependenciesInjectable,
} from "./store-dependencies.ts";

/**
 * An API for everything that a cluster serves, in the version that it prefers. To watch the definitions of
 * custom resources would bring their schemas along, which are large.
 */
export const servedApisInjectable = getInjectable({
  id: "served-apis",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const knownResources = di.inject(clusterKnownResourcesInjectionToken, clusterId);
    const discover = di.inject(discoverApiResourcesInjectionToken, clusterId);
    const waitForClusterToBeReady = di.inject(waitForClusterToBeReadyInjectionToken);
    const delay = di.inject(delayInjectionToken);
    const createKubeApi = di.inject(createKubeApiForClusterInjectionToken);
    // Outlives each computation below, so a resource keeps the same API object when discovery runs
    // again, and so do those who hold it.
    const apis = new Map<string, KubeApi>();
    const known = di.inject(computedInjectManySettledInjectionToken)(
      kubeApiInjectionToken,
      clusterId,
    );

    const findServed = async (): Promise<readonly ApiResource[]> => {
      // Ends only with a success, so a failure is never taken for a cluster that serves nothing.
      // The delay is chosen by the number of failures before: 0, then 1, then 2.
      for (let attempt = 0; ; attempt += 1) {
        // Asked before each attempt and not just the first, as the cluster may have gone away in
        // between.
        await waitForClusterToBeReady(clusterId);
        const found = await discover({ isFresh: true });

        if (found.isOk) {
          return found.value;
        }

        await delay(nextWatchRetryDelay(attempt));
      }
    };

    // Spreading the set reads its members, so a change among them leads to a new discovery. It has
    // to happen before the first await, because MobX tracks only what is read synchronously.
    // Without known resources, the cluster isn't asked at all.
    const served = asyncComputed({
      // Main looks again and again what the cluster serves. Whatever is new has an API of its own.
      getValueFromObservedPromise: async () => ([...knownResources].length > 0 ? findServed() : []),
      valueWhenPending: [],
      betweenUpdates: "show-latest-value",
    });

    return computed(() => {
      for (const resource of served.value.get()) {
        const { group, resource: pluralName, kind, isNamespaced: namespaced } = resource;

        // Parts such as "pods/status" are reached through the API of their resource and get none
        // of their own.
        if (!resource.subResource) {
          // The key has no version: "ships" of "example.com" is kept as "example.com/ships".
          getOrInsertWith(apis, `${group}/${pluralName}`, () => {
            const apiBase = createApiLink(resource, {});
            // Both paths go through toResourcePath before they are compared. The class of a known
            // API is handed on with the definition, and for a kind that nobody here knows it is
            // undefined.
            const knownApi = known
              .get()
              .find((api) => toResourcePath(api.apiBase) === toResourcePath(apiBase));

            return createKubeApi(
              clusterId,
              createKubeObjectClass({ kind, namespaced, apiBase }, knownApi?.objectConstructor),
            );
          });
        }
      }

      // The map is not observable, so a new array is what tells observers of a change.
      return [...apis.values()];
    });
  },
});

export const apiManagerInjectable = getInjectable({
  id: "api-manager",
  injectionToken: apiManagerInjectionToken,
  lifecycle: kubeObjectStoreLifecycle,
  instantiate: async (di, { clusterId }: StoreParameter) => {
    const computedInjectManySettled = di.inject(computedInjectManySettledInjectionToken);
    // Awaited ahead, because createCustomResourceStore has to give its store at once and can't
    // wait.
    const dependencies = await di.inject(namespacedStoreDependenciesInjectable, clusterId);
    const inUse = di.inject(computedInjectManyInjectionToken)(clustersInUseInjectionToken);

    return new ApiManagerImpl({
      apis: computedInjectManySettled(kubeApiInjectionToken, clusterId),
      stores: computedInjectManySettled(kubeObjectStoreInjectionToken, { clusterId }),
      servedApis: di.inject(servedApisInjectable, clusterId),
      isClusterInUse: computed(() => {
        // With no lists at all, each cluster counts as in use. With the lists ["a"] and ["b",
        // "c"], "c" is in use and "d" is not, and the manager of "d" stays with the APIs that it
        // has found before.
        const lists = inUse.get();

        return lists.length === 0 || lists.some((list) => list.get().includes(clusterId));
      }),
      // Only the stores of namespaced kinds need the dependencies that were awaited above; the
      // others take the plain ones when they are made.
      createCustomResourceStore: (api) =>
        api.isNamespaced
          ? new NamespacedCustomResourceStore(dependencies, api)
          : new NonNamespacedCustomResourceStore(
              di.inject(storeDependenciesInjectable, clusterId),
              api,
            ),
    });
  },
});
