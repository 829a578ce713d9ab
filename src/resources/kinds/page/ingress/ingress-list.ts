import { Ingress, ingressStoreInjectionToken } from "#kube/kinds/ingress/ingress.ts";
import { ingressesTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const ingressBunch = getKindList({
  id: ingressesTableKind,
  kindClass: Ingress,
  storeInjectionToken: ingressStoreInjectionToken,
  columns: [
    ["Class", 120, (ingress) => ingress.spec.ingressClassName],
    ["Load Balancers", 160, (ingress) => ingress.getLoadBalancers()],
    ["Rules", 360, (ingress) => ingress.getRoutes()],
    ["Ports", 90, (ingress) => ingress.getPorts()],
  ],
});

export const ingressTableId = ingressBunch.kind;
export const ingressColumnInjectionToken = ingressBunch.contributables.columnInjectionToken;
