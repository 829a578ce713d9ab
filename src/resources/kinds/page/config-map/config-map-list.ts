/*
 * Builds the list page of config maps, with their keys as the one column it adds, and hands out
 * its table kind and column token.
 */
import { ConfigMap, configMapStoreInjectionToken } from "#kube/kinds/config-map/config-map.ts";
import { configMapsTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const configMapBunch = getKindList({
  id: configMapsTableKind,
  kindClass: ConfigMap,
  storeInjectionToken: configMapStoreInjectionToken,
  columns: [["Keys", 320, (configMap) => configMap.getKeys()]],
});

export const configMapTableId = configMapBunch.kind;
export const configMapColumnInjectionToken = configMapBunch.contributables.columnInjectionToken;
