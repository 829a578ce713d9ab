import { isEqual } from "es-toolkit";
import { runInAction } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { replaceObservableSet } from "#core/utilities/reactive/observable-set.ts";
import {
  clusterAllowedNamespacesInjectionToken,
  clusterIsAdminInjectionToken,
  clusterIsGlobalWatchEnabledInjectionToken,
  clusterKnownResourcesInjectionToken,
  clusterResourcesToShowInjectionToken,
} from "#kube/clusters/contracts.ts";
import { createAccessReviews } from "./access-reviews.ts";
import { fetchJsonInjectable } from "./fetch-json.ts";
import { findServedResources, type ServedResource, toApiString } from "./served-resources.ts";

type NamespaceList = {
  readonly items: readonly { readonly metadata: { readonly name: string } }[];
};

/** In more namespaces than that nobody's rights are looked at. */
const mostNamespacesToAskAbout = 20;

/** Finds out what a cluster serves, and what of it the user may see. Rejects when that fails. */
export const refreshAccessibilityInjectable = getInjectable({
  id: "refresh-cluster-accessibility",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const fetchJson = di.inject(fetchJsonInjectable, clusterId);
    const allowedNamespaces = di.inject(clusterAllowedNamespacesInjectionToken, clusterId);
    const knownResources = di.inject(clusterKnownResourcesInjectionToken, clusterId);
    const resourcesToShow = di.inject(clusterResourcesToShowInjectionToken, clusterId);
    const isAdmin = di.inject(clusterIsAdminInjectionToken, clusterId);
    const isGlobalWatchEnabled = di.inject(clusterIsGlobalWatchEnabledInjectionToken, clusterId);

    const findNamespaces = async (signal: AbortSignal) => {
      try {
        const list = await fetchJson("/api/v1/namespaces", { signal });

        return (list as NamespaceList).items.map(({ metadata }) => metadata.name);
      } catch {
        signal.throwIfAborted();

        return ["default"];
      }
    };

    return async (signal: AbortSignal): Promise<void> => {
      const { isAllowed, selectListable } = createAccessReviews(fetchJson, signal);
      const everything = { group: "*", resource: "*" };

      const [served, namespaces, mayDoAll, mayWatchAll] = await Promise.all([
        findServedResources(fetchJson, signal),
        findNamespaces(signal),
        isAllowed({ verb: "*", ...everything }),
        isAllowed({ verb: "watch", ...everything }),
      ]);

      const selectVisible = async (): Promise<readonly ServedResource[]> => {
        if (mayDoAll) {
          return served;
        }

        const lists = await Promise.all(
          namespaces
            .slice(0, mostNamespacesToAskAbout)
            .map((namespace) => selectListable(served, namespace)),
        );
        const visible = new Set(lists.flat());

        return served.filter((each) => visible.has(each));
      };

      const visible = await selectVisible();

      runInAction(() => {
        if (!isEqual(allowedNamespaces.get(), namespaces)) {
          allowedNamespaces.set(namespaces);
        }

        replaceObservableSet(resourcesToShow, visible.map(toApiString));
        replaceObservableSet(knownResources, served.map(toApiString));
        isAdmin.set(mayDoAll);
        isGlobalWatchEnabled.set(mayWatchAll);
      });
    };
  },
});
