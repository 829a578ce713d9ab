/*
 * Tells which namespaces of a cluster there are for the user, and whether a choice of them is wide
 * enough to load the whole cluster instead. The names come from the preferences, else from the
 * cluster's own list, else from those that are allowed. An atom ties the subscription to that list
 * to its being observed.
 */
import { comparer, computed, createAtom, type IComputedValue } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { clusterAllowedNamespacesInjectionToken } from "#kube/clusters/contracts.ts";
import { clusterAccessibleNamespacesPreferencesInjectionToken } from "#kube/clusters/preferences/contracts.ts";
import { namespaceStoreInjectionToken } from "#kube/kinds/namespace/namespace.ts";
import {
  allNamespacesInjectionToken,
  isNamespaceListSufficientToLoadFromAllNamespacesInjectionToken,
} from "#kube/namespaces/contracts.ts";
import { subscribeStoresInjectionToken } from "./contracts.ts";

/** From so many on, all of the cluster costs less than a request for each. */
const manyNamespaces = 20;

/** The namespaces that the cluster lists, once it has. They are followed while somebody observes them. */
export const listedNamespacesInjectable = getInjectable({
  id: "listed-namespaces",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string): IComputedValue<readonly string[] | undefined> => {
    const store = di.inject(namespaceStoreInjectionToken, { clusterId });
    // A promise, since the observers may leave before the subscription is there. It is then ended
    // as soon as it comes.
    let following: Promise<Disposer>;

    const follow = async () => {
      // Not at once: this begins in the midst of somebody's reading.
      await Promise.resolve();
      const subscribeStores = await di.inject(subscribeStoresInjectionToken, { clusterId });

      return subscribeStores([store]);
    };

    const observing = createAtom(
      "observing-of-namespaces",
      () => {
        following = follow();
      },
      () => void following.then((stop) => stop()),
    );

    return computed(() => {
      // Who may not list them would only be told so, above all lists.
      if (!store.mayBeListed) {
        return undefined;
      }

      // Has to come before isLoaded is read and also while nothing is loaded, because this is what
      // starts the loading.
      observing.reportObserved();

      // While it is undefined, and not empty, the next source gets its turn. Sorting keeps the
      // order of arrival from looking like a change.
      return store.isLoaded ? store.items.map((item) => item.getName()).sort() : undefined;
    });
  },
});

export const allNamespacesInjectable = getInjectable({
  id: "all-namespaces",
  injectionToken: allNamespacesInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const accessible = di.inject(clusterAccessibleNamespacesPreferencesInjectionToken, clusterId);
    const listed = di.inject(listedNamespacesInjectable, clusterId);
    const allowed = di.inject(clusterAllowedNamespacesInjectionToken, clusterId);

    // With "a" among the preferences the result is ["a"], and the list of the cluster is neither
    // read nor followed. An empty list from the cluster counts as an answer, since ?? passes over
    // only null and undefined.
    return computed(
      () => (accessible.size > 0 ? [...accessible] : (listed.get() ?? allowed.get() ?? [])),
      { equals: comparer.structural },
    );
  },
});

export const isNamespaceListSufficientInjectable = getInjectable({
  id: "is-namespace-list-sufficient-to-load-from-all-namespaces",
  injectionToken: isNamespaceListSufficientToLoadFromAllNamespacesInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const accessible = di.inject(clusterAccessibleNamespacesPreferencesInjectionToken, clusterId);
    const allNamespaces = di.inject(allNamespacesInjectionToken, clusterId);

    return (namespaces: readonly string[]) => {
      // Duplicates must not count towards manyNamespaces.
      const given = new Set(namespaces);

      // If the cluster has "a" and "b", both together suffice and "a" alone doesn't, but 20
      // different names suffice among 100 too. Names in the preferences rule it out, however many
      // are given.
      return (
        given.size > 0 &&
        accessible.size === 0 &&
        (given.size >= manyNamespaces || allNamespaces.get().every((name) => given.has(name)))
      );
    };
  },
});
