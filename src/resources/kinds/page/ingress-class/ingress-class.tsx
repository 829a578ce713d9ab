/*
 * Builds both the table and the details of ingress classes from one kind bunch. The table bunch is
 * then taken apart, so that other code can import its id, columns, tab and navigation by name.
 */
import { ingressClassKindBunch } from "#kube/kinds/ingress-class/ingress-class.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const ingressClassBunch = getKindList(ingressClassKindBunch, {
  columns: [
    ["Controller", 240, (ingressClass) => ingressClass.getController()],
    ["API Group", 160, (ingressClass) => ingressClass.getCtrlApiGroup()],
    ["Kind", 140, (ingressClass) => ingressClass.getCtrlKind()],
    ["Default", 80, (ingressClass) => (ingressClass.isDefault ? "Yes" : "")],
  ],
});

/**
 * `kind` is taken twice, so the table id and the table kind are the same value.
 */
export const {
  kind: ingressClassTableId,
  kind: ingressClassesTableKind,
  columnInjectionToken: ingressClassColumnInjectionToken,
  showTabBunch: showIngressClassesTabBunch,
  showTabInjectionToken: showIngressClassesTabInjectionToken,
  navigationTargetKind: ingressClassesNavigationTargetKind,
  navigateToInjectionToken: navigateToIngressClassesInjectionToken,
} = ingressClassBunch;

/**
 * Missing parameters are dropped before the join, which leaves no double slash: without a
 * namespace the row reads like "group/kind/name".
 */
export const ingressClassDetailsInjectable = getKindDetails(ingressClassKindBunch, {
  firstRows: [["Default", ({ object }) => (object.isDefault ? "Yes" : "No")]],
  rows: [
    ["Controller", ({ object }) => object.getController()],
    [
      "Parameters",
      ({ object }) =>
        [object.getCtrlApiGroup(), object.getCtrlKind(), object.getCtrlNs(), object.getCtrlName()]
          .filter(Boolean)
          .join("/"),
    ],
  ],
});
