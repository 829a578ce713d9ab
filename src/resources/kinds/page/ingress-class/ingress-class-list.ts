/*
 * Builds the table of ingress classes from the class, its store and a fixed table id, then exports
 * the id and the column token for code that refers to the table. The "Default" column is empty for
 * all but default classes, so that these stand out.
 */
import {
  IngressClass,
  ingressClassStoreInjectionToken,
} from "#kube/kinds/ingress-class/ingress-class.ts";
import { ingressClassesTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const ingressClassBunch = getKindList({
  id: ingressClassesTableKind,
  kindClass: IngressClass,
  storeInjectionToken: ingressClassStoreInjectionToken,
  columns: [
    ["Controller", 240, (ingressClass) => ingressClass.getController()],
    ["API Group", 160, (ingressClass) => ingressClass.getCtrlApiGroup()],
    ["Kind", 140, (ingressClass) => ingressClass.getCtrlKind()],
    ["Default", 80, (ingressClass) => (ingressClass.isDefault ? "Yes" : "")],
  ],
});

export const ingressClassTableId = ingressClassBunch.kind;
export const ingressClassColumnInjectionToken =
  ingressClassBunch.contributables.columnInjectionToken;
