/*
 * Implements showing a list and telling whether it is still on view; the navigation targets in the
 * contracts call both.
 */
import { computed } from "mobx";
import { provide } from "#core/container/injectable.ts";
import { toResourcePath } from "#kube/api/paths.ts";
import { resourceApiBaseForKindInjectionToken } from "#kube/kind-registry/lookups/contracts.ts";
import {
  allNamespacesSelectedValue,
  selectNamespacesForTabInjectionToken,
} from "#kube/namespaces/contracts.ts";
import {
  isKubernetesResourceInDrilledInEntityInjectionToken,
  showKubeResourceTabInjectionToken,
} from "#resources/tabs/contracts.ts";
import {
  kubeResourceListIsReachableInjectionToken,
  showKubeResourceListInjectionToken,
} from "../contracts.ts";

export const showKubeResourceListInjectable = provide(
  showKubeResourceListInjectionToken,
  (di) =>
    async ({ clusterId, kind, namespaces }) => {
      // Several tabs may be registered for a kind; the first is used.
      const [showList] = di.injectMany(showKubeResourceTabInjectionToken.for(kind), clusterId);

      if (!showList) {
        throw new Error(`Ostrel has no list for the kube resource kind "${kind}".`);
      }

      const tabId = await showList();

      // Undefined keeps the user's selection, but an empty array is truthy and is passed on as an
      // empty selection. This runs after showList because the selection belongs to the tab whose
      // id it returns.
      if (namespaces) {
        const select = await di.inject(selectNamespacesForTabInjectionToken, { clusterId, tabId });
        select(namespaces === "all" ? [allNamespacesSelectedValue] : namespaces);
      }
    },
);

export const kubeResourceListIsReachableInjectable = provide(
  kubeResourceListIsReachableInjectionToken,
  (di) =>
    ({ clusterId, kind }) => {
      const [apiBase = ""] = di.injectMany(resourceApiBaseForKindInjectionToken.for(kind));
      const resource = toResourcePath(apiBase);

      // Without a resource path there is nothing to compare, so the list counts as reachable.
      return resource
        ? di.inject(isKubernetesResourceInDrilledInEntityInjectionToken, { clusterId, resource })
        : computed(() => true);
    },
);
