/*
 * Declares the policies that change objects on their way in, and their bindings, as cluster-wide
 * kinds. The classes add what is peculiar to mutation to the common base, and both are declared
 * with the same options.
 */
import { declareClusterKind } from "../declare-kind.ts";
import { AdmissionPolicy, AdmissionPolicyBinding } from "./admission-policy.ts";

export type Mutation = {
  /** "ApplyConfiguration" or "JSONPatch" */
  readonly patchType: string;
  /**
   * Goes with the patch type "ApplyConfiguration", as jsonPatch goes with "JSONPatch". The type
   * doesn't tie them together, so check for undefined before reading an expression.
   */
  readonly applyConfiguration?: { readonly expression: string };
  readonly jsonPatch?: { readonly expression: string };
};

/**
 * Builds on the default spec of the base class, so a field added there appears here as well.
 */
type MutatingAdmissionPolicySpec = AdmissionPolicy["spec"] & {
  readonly mutations?: readonly Mutation[];
  readonly reinvocationPolicy?: string;
};

export class MutatingAdmissionPolicy extends AdmissionPolicy<MutatingAdmissionPolicySpec> {
  static readonly kind = "MutatingAdmissionPolicy";
  static readonly apiBase = "/apis/admissionregistration.k8s.io/v1/mutatingadmissionpolicies";

  getMutations(): readonly Mutation[] {
    return this.spec.mutations ?? [];
  }

  getReinvocationPolicy(): string {
    return this.spec.reinvocationPolicy ?? "Never";
  }
}

export class MutatingAdmissionPolicyBinding extends AdmissionPolicyBinding {
  static readonly kind = "MutatingAdmissionPolicyBinding";
  static readonly apiBase = "/apis/admissionregistration.k8s.io/v1/mutatingadmissionpolicybindings";
}

/** Many clusters serve these in a beta version only. */
const options = { api: { checkPreferredVersion: true } };

export const mutatingAdmissionPoliciesKindBunch = declareClusterKind(
  MutatingAdmissionPolicy,
  options,
);
export const mutatingAdmissionPolicyBindingsKindBunch = declareClusterKind(
  MutatingAdmissionPolicyBinding,
  options,
);
