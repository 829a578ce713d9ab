/*
 * Builds the table of ingresses from the class, its store and a fixed table id. Most cells show
 * what a method of the ingress returns, and the id and the column token are exported for code that
 * refers to the table.
 */
import { Ingress, ingressStoreInjectionToken } from "#kube/kinds/ingress/ingress.ts";
import { ingressesTableKind } from "#resources/kinds/table-kinds.ts";
import { ageColumn } from "#resources/lists/page/common-columns.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const ingressBunch = getKindList({
  id: ingressesTableKind,
  kindClass: Ingress,
  storeInjectionToken: ingressStoreInjectionToken,
  columns: [
    ["Class", 120, (ingress) => ingress.spec.ingressClassName],
    ["Load Balancers", 160, (ingress) => ingress.getLoadBalancers()],
    ["Ports", 90, (ingress) => ingress.getPorts()],
    ageColumn,
    ["Rules", 360, (ingress) => ingress.getRoutes()],
  ],
});

export const ingressTableId = ingressBunch.kind;
export const ingressColumnInjectionToken = ingressBunch.contributables.columnInjectionToken;
