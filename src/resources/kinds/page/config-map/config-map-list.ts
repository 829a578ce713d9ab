import { ConfigMap, configMapStoreInjectionToken } from "#kube/kinds/config-map/config-map.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const configMapBunch = getKindList({
  id: "config-maps",
  kindClass: ConfigMap,
  storeInjectionToken: configMapStoreInjectionToken,
  columns: [["Keys", 320, (configMap) => configMap.getKeys()]],
});

export const configMapTableId = configMapBunch.kind;
export const configMapColumnInjectionToken = configMapBunch.contributables.columnInjectionToken;
