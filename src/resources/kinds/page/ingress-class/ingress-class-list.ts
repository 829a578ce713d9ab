import {
  IngressClass,
  ingressClassStoreInjectionToken,
} from "#kube/kinds/ingress-class/ingress-class.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const ingressClassBunch = getKindList({
  id: "ingress-classes",
  kindClass: IngressClass,
  storeInjectionToken: ingressClassStoreInjectionToken,
  columns: [
    ["Controller", 240, (ingressClass) => ingressClass.getController()],
    ["API group", 160, (ingressClass) => ingressClass.getCtrlApiGroup()],
    ["Kind", 140, (ingressClass) => ingressClass.getCtrlKind()],
    ["Default", 80, (ingressClass) => (ingressClass.isDefault ? "Yes" : "")],
  ],
});

export const ingressClassTableId = ingressClassBunch.kind;
export const ingressClassColumnInjectionToken =
  ingressClassBunch.contributables.columnInjectionToken;
