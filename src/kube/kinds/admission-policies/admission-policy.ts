/*
 * Gives the mutating and validating admission kinds a common base for their policies and for the
 * bindings that put these in force. Getters read straight from spec and status and store nothing
 * of their own. Lists that an object leaves out come back empty, so callers can loop over them
 * without a check. A binding refers to its policy by name alone, and nothing here looks one up
 * from the other.
 */
import type {
  MatchCondition,
  MatchResources,
  ParamKind,
  ParamRef,
  Variable,
} from "kubernetes-types/admissionregistration/v1.d.ts";
import type { Condition } from "kubernetes-types/meta/v1.d.ts";
import { KubeObject } from "#kube/api/kube-object.ts";

// What the kinds have in common that check objects on their way into the cluster, and those that change them

type AdmissionPolicySpec = {
  readonly paramKind?: ParamKind;
  readonly matchConstraints?: MatchResources;
  readonly matchConditions?: readonly MatchCondition[];
  readonly variables?: readonly Variable[];
  readonly failurePolicy?: string;
};

type AdmissionPolicyStatus = { readonly conditions?: readonly Condition[] };

export class AdmissionPolicy<
  Spec extends AdmissionPolicySpec = AdmissionPolicySpec,
  Status extends AdmissionPolicyStatus = AdmissionPolicyStatus,
> extends KubeObject<Spec, Status> {
  /**
   * Policies belong to the cluster and not to a namespace, as their bindings do.
   */
  static readonly namespaced = false;

  getParamKind(): ParamKind | undefined {
    return this.spec.paramKind;
  }

  getMatchConstraints(): MatchResources | undefined {
    return this.spec.matchConstraints;
  }

  getMatchConditions(): readonly MatchCondition[] {
    return this.spec.matchConditions ?? [];
  }

  getVariables(): readonly Variable[] {
    return this.spec.variables ?? [];
  }

  /**
   * Without a value it answers "Fail", as the Kubernetes API does: a policy that can't be
   * evaluated then rejects the request.
   */
  getFailurePolicy(): string {
    return this.spec.failurePolicy ?? "Fail";
  }

  getConditions(): readonly Condition[] {
    return this.status?.conditions ?? [];
  }
}

type AdmissionPolicyBindingSpec = {
  readonly policyName: string;
  readonly paramRef?: ParamRef;
  readonly matchResources?: MatchResources;
};

/** A policy is in force only where one binds it. */
export class AdmissionPolicyBinding<
  Spec extends AdmissionPolicyBindingSpec = AdmissionPolicyBindingSpec,
> extends KubeObject<Spec> {
  static readonly namespaced = false;

  getPolicyName(): string | undefined {
    return this.spec.policyName;
  }

  getParamRef(): ParamRef | undefined {
    return this.spec.paramRef;
  }

  getMatchResources(): MatchResources | undefined {
    return this.spec.matchResources;
  }
}
