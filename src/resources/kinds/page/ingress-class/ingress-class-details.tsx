/*
 * Describes an ingress class in the details panel. Its parameters are joined by slashes with
 * missing parts skipped, so without a namespace they read like "group/kind/name".
 */
import { IngressClass } from "#kube/kinds/ingress-class/ingress-class.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";

export const ingressClassDetailsInjectable = getKindDetails(IngressClass, {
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
