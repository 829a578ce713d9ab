/*
 * Passes a change of the selected tab on to the listeners for cluster pages, and tells whether a
 * page lies within what the navigator shows. The first looks the tab up in the stored tab data;
 * the second is a computed value kept per pair of cluster and resource.
 */
import { computed } from "mobx";
import {
  isNotDrilledInInjectionToken,
  subTreeInjectionToken,
} from "#catalog/navigator/contracts.ts";
import { getInjectable, getKeyedSingletonLifecycleForObject } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { findCompositeBy } from "#core/utilities/contributions/composite.ts";
import { asReactive } from "#core/utilities/reactive/reactive.ts";
import { clusterIsGoneInjectionToken } from "#kube/clusters/contracts.ts";
import { isAnyKubernetesResourceDescriptor } from "#kube/clusters/entities/contracts.ts";
import { onSelectedTabChangeInjectionToken } from "#workspace/main-view/contracts.ts";
import {
  isKubernetesResourceInDrilledInEntityInjectionToken,
  type KubernetesResourceTabData,
  onImmediateClusterTabChangeToken,
} from "../contracts.ts";
import { tabDataStoreInjectable } from "./tab-data.ts";

export const tellOfClusterTabChangeInjectable = getInjectable({
  id: "tell-of-cluster-tab-change",
  injectionToken: onSelectedTabChangeInjectionToken,
  tags: [applicationWindowOnly],
  instantiate: async (di) => {
    // Awaited before the callback exists, so each later change can read the page without waiting
    // for the store.
    const dataByTab = await di.inject(tabDataStoreInjectable).promise();

    return async (tabId: string) => {
      const page = dataByTab.get(tabId);

      // A tab without stored page data gives the empty list, so the listeners aren't even
      // injected.
      for (const tell of page ? di.injectMany(onImmediateClusterTabChangeToken) : []) {
        // One after the other: a listener that rejects keeps the later ones from being told.
        await (await tell)(page as KubernetesResourceTabData);
      }
    };
  },
});

export const isKubernetesResourceInDrilledInEntityInjectable = getInjectable({
  id: "is-kubernetes-resource-in-drilled-in-entity",
  injectionToken: isKubernetesResourceInDrilledInEntityInjectionToken,
  lifecycle: getKeyedSingletonLifecycleForObject<KubernetesResourceTabData>()(
    "clusterId",
    "resource",
  )(),
  instantiate: (di, { clusterId, resource }) => {
    const isNotDrilledIn = di.inject(isNotDrilledInInjectionToken);
    const subTree = asReactive(di.inject(subTreeInjectionToken));
    const isClusterGone = di.inject(clusterIsGoneInjectionToken, clusterId);

    return computed(() => {
      // Comes first because a cluster that is gone must give false even when nothing is drilled
      // into.
      if (isClusterGone.get()) {
        return false;
      }

      const shown = subTree.get()?.get();

      // Both cluster and path must match, as `/api/pods` can occur in more than one cluster.
      return (
        isNotDrilledIn.get() ||
        Boolean(
          shown &&
            findCompositeBy(
              shown,
              (entity) =>
                isAnyKubernetesResourceDescriptor(entity) &&
                entity.spec.clusterId === clusterId &&
                entity.spec.path === resource,
            ),
        )
      );
    });
  },
});
