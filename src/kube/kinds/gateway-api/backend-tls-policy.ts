/*
 * Reads how gateways should speak TLS with services, and turns the spec into lists and short
 * texts. Getters for lists give an empty one where the field is missing, and those for validation
 * go through getValidation, so a policy without that part yields undefined or an empty list and no
 * error. The two methods that derive a text build on these getters. The class is then declared as
 * a namespaced kind, whose bunch is exported for registration.
 */
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareNamespacedKind } from "../declare-kind.ts";
import type { Conditions, GatewayReference } from "./references.ts";

type SubjectAltName = {
  readonly type: string;
  readonly hostname?: string;
  readonly uri?: string;
};

type Validation = {
  readonly hostname?: string;
  /** "System" for the certificates that the gateway's own system trusts. */
  readonly wellKnownCACertificates?: string;
  readonly caCertificateRefs?: readonly GatewayReference[];
  readonly subjectAltNames?: readonly SubjectAltName[];
};

type AncestorStatus = Conditions & {
  readonly ancestorRef: GatewayReference;
  readonly controllerName?: string;
};

type BackendTLSPolicySpec = {
  readonly targetRefs: readonly GatewayReference[];
  readonly validation: Validation;
};

/** Tells gateways to speak TLS with services, and whose certificates to trust. */
export class BackendTLSPolicy extends KubeObject<
  BackendTLSPolicySpec,
  { readonly ancestors?: readonly AncestorStatus[] }
> {
  static readonly kind = "BackendTLSPolicy";
  static readonly namespaced = true;
  static readonly apiBase = "/apis/gateway.networking.k8s.io/v1/backendtlspolicies";

  getTargetRefs(): readonly GatewayReference[] {
    return this.spec.targetRefs ?? [];
  }

  getValidation(): Validation | undefined {
    return this.spec.validation;
  }

  getCaCertificateRefs(): readonly GatewayReference[] {
    return this.getValidation()?.caCertificateRefs ?? [];
  }

  getWellKnownCACertificates(): string | undefined {
    return this.getValidation()?.wellKnownCACertificates;
  }

  getHostname(): string | undefined {
    return this.getValidation()?.hostname;
  }

  getSubjectAltNames(): readonly SubjectAltName[] {
    return this.getValidation()?.subjectAltNames ?? [];
  }

  getAncestorStatuses(): readonly AncestorStatus[] {
    return this.status?.ancestors ?? [];
  }

  /**
   * A reference without a kind counts as a service, and other kinds are dropped. With the targets
   * web (section https) and a ConfigMap x, the result is "web/https"; without a section it would
   * be "web".
   */
  getTargetServiceNames(): readonly string[] {
    return this.getTargetRefs()
      .filter(({ kind }) => !kind || kind === "Service")
      .map(({ name, sectionName }) => (sectionName ? `${name}/${sectionName}` : name));
  }

  getValidationMode(): string {
    if (this.getCaCertificateRefs().length > 0) {
      return "caCertificateRefs";
    }

    return this.getWellKnownCACertificates() === "System" ? "System" : "<none>";
  }
}

export const backendTlsPoliciesKindBunch = declareNamespacedKind(BackendTLSPolicy, {
  api: { checkPreferredVersion: true },
});
