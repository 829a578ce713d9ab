import { Ingress, ingressStoreInjectionToken } from "#kube/kinds/ingress/ingress.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const ingressBunch = getKindList({
  id: "ingresses",
  kindClass: Ingress,
  storeInjectionToken: ingressStoreInjectionToken,
  columns: [
    ["Class", 120, (ingress) => ingress.spec.ingressClassName],
    ["Load balancers", 160, (ingress) => ingress.getLoadBalancers()],
    ["Rules", 360, (ingress) => ingress.getRoutes()],
    ["Ports", 90, (ingress) => ingress.getPorts()],
  ],
});

export const ingressTableId = ingressBunch.kind;
export const ingressColumnInjectionToken = ingressBunch.contributables.columnInjectionToken;
