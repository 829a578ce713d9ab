import {
  addToHotbarInjectionToken,
  highlightHotbarInjectionToken,
  hotbarItemPersistedDataInjectionToken,
  removeFromHotbarInjectionToken,
} from "#catalog/hotbar/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import {
  clusterHotbarItemKind,
  getClusterDataForHotbarItemInjectionToken,
  pinClusterToHotbarInjectionToken,
  unpinClusterFromHotbarInjectionToken,
} from "../contracts.ts";

export const getClusterDataForHotbarItemInjectable = getInjectable({
  id: "get-cluster-data-for-hotbar-item",
  injectionToken: getClusterDataForHotbarItemInjectionToken,
  instantiate: async (di) => {
    const data = di.inject(hotbarItemPersistedDataInjectionToken, clusterHotbarItemKind as string);

    return (itemId: string) =>
      data.read(itemId).get()?.persistedData as { readonly clusterId: string } | undefined;
  },
});

export const pinClusterToHotbarInjectable = getInjectable({
  id: "pin-cluster-to-hotbar",
  injectionToken: pinClusterToHotbarInjectionToken,
  instantiate: (di) => {
    const add = di.inject(addToHotbarInjectionToken.for(clusterHotbarItemKind).for([]));
    const highlight = di.inject(highlightHotbarInjectionToken);

    return async (clusterId) => {
      await add({ id: clusterId, persistedData: { clusterId } });
      highlight();
    };
  },
});

export const unpinClusterFromHotbarInjectable = getInjectable({
  id: "unpin-cluster-from-hotbar",
  injectionToken: unpinClusterFromHotbarInjectionToken,
  instantiate: (di) => di.inject(removeFromHotbarInjectionToken.for(clusterHotbarItemKind).for([])),
});
