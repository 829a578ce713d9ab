/*
 * Ties the row types of the four admission policy tables to their ids, so that additions to a
 * table are checked against the objects it shows. The policy kinds are imported as types only, so
 * using these contracts does not load them.
 */
import type {
  MutatingAdmissionPolicy,
  MutatingAdmissionPolicyBinding,
} from "#kube/kinds/admission-policies/mutating-admission-policy.ts";
import type {
  ValidatingAdmissionPolicy,
  ValidatingAdmissionPolicyBinding,
} from "#kube/kinds/admission-policies/validating-admission-policy.ts";
import { getTableKind } from "#ui/components/table/contracts.ts";

// The lists of admission policies, for those who add columns and toolbar items to them

export const mutatingAdmissionPoliciesTableKind = getTableKind<MutatingAdmissionPolicy>()(
  "mutating-admission-policies",
);
/**
 * The first call takes only the row type, the second the id.
 */
export const mutatingAdmissionPolicyBindingsTableKind =
  getTableKind<MutatingAdmissionPolicyBinding>()("mutating-admission-policy-bindings");
export const validatingAdmissionPoliciesTableKind = getTableKind<ValidatingAdmissionPolicy>()(
  "validating-admission-policies",
);
export const validatingAdmissionPolicyBindingsTableKind =
  getTableKind<ValidatingAdmissionPolicyBinding>()("validating-admission-policy-bindings");
