import { KubeObject } from "#kube/api/kube-object.ts";
import { declareApi } from "../declare-kind.ts";

/** How a part of the control plane does, as clusters before 1.19 have told. */
export class ComponentStatus extends KubeObject {
  static readonly kind = "ComponentStatus";
  static readonly namespaced = false;
  static readonly apiBase = "/api/v1/componentstatuses";
  declare readonly conditions?: readonly { readonly type: string; readonly status: string }[];
}

export const componentStatuses = declareApi(ComponentStatus);
export const componentStatusApiInjectionToken = componentStatuses.apiInjectionToken;
