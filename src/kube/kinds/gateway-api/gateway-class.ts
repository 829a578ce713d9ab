/*
 * Reads which controller runs a class of gateways and whether that controller has accepted it. The
 * class is declared as a cluster kind, so its objects have no namespace. Spec fields are handed
 * out as they are, apart from the description, which becomes an empty text when missing.
 */
import type { Condition } from "kubernetes-types/meta/v1.d.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareClusterKind } from "../declare-kind.ts";
import { type Conditions, type GatewayReference, holds } from "./references.ts";

type GatewayClassSpec = {
  readonly controllerName: string;
  readonly description?: string;
  readonly parametersRef?: GatewayReference;
};

export class GatewayClass extends KubeObject<GatewayClassSpec, Conditions> {
  static readonly kind = "GatewayClass";
  static readonly namespaced = false;
  static readonly apiBase = "/apis/gateway.networking.k8s.io/v1/gatewayclasses";

  getControllerName(): string | undefined {
    return this.spec.controllerName;
  }

  getDescription(): string {
    return this.spec.description ?? "";
  }

  getParametersRef(): GatewayReference | undefined {
    return this.spec.parametersRef;
  }

  getConditions(): readonly Condition[] {
    return this.status?.conditions ?? [];
  }

  /**
   * Without a status there are no conditions, so a class that no controller has reported on yet
   * counts as not accepted.
   */
  isAccepted(): boolean {
    return holds(this.getConditions(), "Accepted");
  }
}

export const gatewayClassesKindBunch = declareClusterKind(GatewayClass, {
  api: { checkPreferredVersion: true },
});
