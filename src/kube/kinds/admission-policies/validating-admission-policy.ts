/*
 * Declares the policies that validate objects on their way in, and their bindings, as cluster-wide
 * kinds. Spec and status types come from the Kubernetes typings and are handed to the common base,
 * whose getters then work on them unchanged.
 */
import type {
  AuditAnnotation,
  ValidatingAdmissionPolicyBindingSpec,
  ValidatingAdmissionPolicySpec,
  ValidatingAdmissionPolicyStatus,
  Validation,
} from "kubernetes-types/admissionregistration/v1.d.ts";
import { declareClusterKind } from "../declare-kind.ts";
import { AdmissionPolicy, AdmissionPolicyBinding } from "./admission-policy.ts";

export class ValidatingAdmissionPolicy extends AdmissionPolicy<
  ValidatingAdmissionPolicySpec,
  ValidatingAdmissionPolicyStatus
> {
  static readonly kind = "ValidatingAdmissionPolicy";
  static readonly apiBase = "/apis/admissionregistration.k8s.io/v1/validatingadmissionpolicies";

  getValidations(): readonly Validation[] {
    return this.spec.validations ?? [];
  }

  getAuditAnnotations(): readonly AuditAnnotation[] {
    return this.spec.auditAnnotations ?? [];
  }
}

/**
 * The base demands a policyName that is a string, so the intersection makes it required here
 * whatever the typings say of it.
 */
export class ValidatingAdmissionPolicyBinding extends AdmissionPolicyBinding<
  ValidatingAdmissionPolicyBindingSpec & { readonly policyName: string }
> {
  static readonly kind = "ValidatingAdmissionPolicyBinding";
  static readonly apiBase =
    "/apis/admissionregistration.k8s.io/v1/validatingadmissionpolicybindings";

  /**
   * Empty both for a binding that leaves the actions out and for one that lists none, so callers
   * can't tell these apart.
   */
  getValidationActions(): readonly string[] {
    return this.spec.validationActions ?? [];
  }
}

/**
 * Shared by both declarations below, so that a policy and its binding are looked up in the same
 * way.
 */
const options = { api: { checkPreferredVersion: true } };

export const validatingAdmissionPoliciesKindBunch = declareClusterKind(
  ValidatingAdmissionPolicy,
  options,
);
export const validatingAdmissionPolicyBindingsKindBunch = declareClusterKind(
  ValidatingAdmissionPolicyBinding,
  options,
);
