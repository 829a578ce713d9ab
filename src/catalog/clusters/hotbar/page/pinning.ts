/*
 * Ties clusters to hotbar items by using the cluster's id as the id of the item and repeating it
 * in the item's persisted data. Pinning writes that pair, the lookup reads it back by item id, and
 * unpinning removes by the same kind and id. The function for unpinning also serves as the
 * listener for destroyed dock views.
 */
import {
  addToHotbarInjectionToken,
  highlightHotbarInjectionToken,
  hotbarItemPersistedDataInjectionToken,
  removeFromHotbarInjectionToken,
} from "#catalog/hotbar/contracts.ts";
import { getInjectable, provide } from "#core/container/injectable.ts";
import { onDockViewDestroyInjectionToken } from "#workspace/dock/contracts.ts";
import {
  clusterHotbarItemKind,
  getClusterDataForHotbarItemInjectionToken,
  pinClusterToHotbarInjectionToken,
  unpinClusterFromHotbarInjectionToken,
} from "../contracts.ts";

export const getClusterDataForHotbarItemInjectable = provide(
  getClusterDataForHotbarItemInjectionToken,
  async (di) => {
    const data = di.inject(hotbarItemPersistedDataInjectionToken, clusterHotbarItemKind as string);

    // Gives undefined if nothing is kept for the item. The cast isn't checked at run time and
    // relies on the shape that pinning writes.
    return (itemId: string) =>
      data.read(itemId).get()?.persistedData as { readonly clusterId: string } | undefined;
  },
);

export const pinClusterToHotbarInjectable = provide(pinClusterToHotbarInjectionToken, (di) => {
  const add = di.inject(addToHotbarInjectionToken.for(clusterHotbarItemKind).for([]));
  const highlight = di.inject(highlightHotbarInjectionToken);

  return async (clusterId) => {
    // The highlight waits for the item, so a pin that fails highlights nothing.
    await add({ id: clusterId, persistedData: { clusterId } });
    highlight();
  };
});

export const unpinClusterFromHotbarInjectable = provide(
  unpinClusterFromHotbarInjectionToken,
  (di) => di.inject(removeFromHotbarInjectionToken.for(clusterHotbarItemKind).for([])),
);

export const unpinGoneClusterInjectable = getInjectable({
  id: "unpin-gone-cluster-from-hotbar",
  injectionToken: onDockViewDestroyInjectionToken,
  // The listener gets the id of the dock view, which is that of its cluster, and so also that of
  // the item.
  instantiate: (di) => di.inject(unpinClusterFromHotbarInjectionToken),
});
