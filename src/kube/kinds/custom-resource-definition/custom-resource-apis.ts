/*
 * Keeps a growing list of APIs, one for each path under which custom resources are served. The
 * list is computed from the store of definitions, and whatever it makes goes into a map that
 * outlives each computation. Observing the list subscribes to that store, whose changes then lead
 * to new entries.
 */
import { computed, type IComputedValue } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken } from "#core/container/injection-token.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { whileObserved } from "#core/utilities/reactive/while-observed.ts";
import { createKubeObjectClass } from "#kube/api/create-kube-object-class.ts";
import type { KubeApi } from "#kube/api/kube-api.ts";
import { createKubeApiForClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";
import {
  kubeObjectStoreLifecycle,
  type StoreParameter,
  subscribeStoresInjectionToken,
} from "#kube/stores/contracts.ts";
import { customResourceDefinitionStoreInjectionToken } from "./custom-resource-definition.ts";

/**
 * An API for each kind of custom resources in a cluster. It stays when its definition goes. The definitions,
 * which are large, are loaded while anybody observes the list.
 */
export const customResourceDefinitionApisInjectionToken = getInjectionToken<
  Promise<IComputedValue<readonly KubeApi[]>>,
  StoreParameter
>({ id: "custom-resource-definition-apis" });

export const customResourceDefinitionApisInjectable = getInjectable({
  id: "custom-resource-definition-apis",
  injectionToken: customResourceDefinitionApisInjectionToken,
  lifecycle: kubeObjectStoreLifecycle,
  instantiate: async (di, { clusterId }: StoreParameter) => {
    const store = await di.inject(customResourceDefinitionStoreInjectionToken, { clusterId });
    const subscribeStores = await di.inject(subscribeStoresInjectionToken, { clusterId });
    const createKubeApi = di.inject(createKubeApiForClusterInjectionToken);
    // Has to stay outside the computed value, which would otherwise start anew and lose the APIs
    // of deleted definitions.
    const known = new Map<string, KubeApi>();

    const apis = computed(() => {
      // Of a definition that serves no version there is nothing to ask for.
      for (const definition of store.items.filter((each) => each.getVersion())) {
        const apiBase = definition.getResourceApiBase();

        // Keyed by path, which contains the version. A definition that goes from v1beta1 to v1
        // therefore gets a second API beside the first, while one that changes without a new path
        // keeps its API object.
        getOrInsertWith(known, apiBase, () =>
          createKubeApi(
            clusterId,
            createKubeObjectClass({
              kind: definition.getResourceKind(),
              namespaced: definition.isNamespaced(),
              apiBase,
            }),
          ),
        );
      }

      // In the order in which they were first seen, as a Map keeps it. The array is new each time,
      // but the APIs in it are not.
      return [...known.values()];
    });

    return whileObserved(apis, () => subscribeStores([store]));
  },
});
