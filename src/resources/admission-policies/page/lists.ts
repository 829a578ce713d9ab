/*
 * Sets up the list views of the two policy kinds and their two binding kinds, and hands out the
 * parts of each view under names of their own. A plain column is a title, a number and a function
 * that takes the value from the object in the row. The Policy columns are built from a reference
 * to the policy instead. The result of getKindView stays exported as a whole next to its parts.
 */
import {
  MutatingAdmissionPolicy,
  type MutatingAdmissionPolicyBinding,
  mutatingAdmissionPoliciesKindBunch,
  mutatingAdmissionPolicyBindingsKindBunch,
} from "#kube/kinds/admission-policies/mutating-admission-policy.ts";
import {
  ValidatingAdmissionPolicy,
  type ValidatingAdmissionPolicyBinding,
  validatingAdmissionPoliciesKindBunch,
  validatingAdmissionPolicyBindingsKindBunch,
} from "#kube/kinds/admission-policies/validating-admission-policy.ts";
import { getReferenceColumn } from "#resources/lists/page/reference-links.tsx";
import { getKindView } from "#resources/registering/page/kind-view.ts";

/**
 * Used in the references to policies, which have to give the version and kind of the object they
 * lead to as well as its name.
 */
const apiVersion = "admissionregistration.k8s.io/v1";

/**
 * Param Kind stays empty for a policy that declares no parameters, as the optional access then
 * gives undefined.
 */
export const mutatingAdmissionPoliciesBunch = getKindView(mutatingAdmissionPoliciesKindBunch, {
  columns: [
    ["Mutations", 110, (policy) => policy.getMutations().length],
    ["Param Kind", 180, (policy) => policy.getParamKind()?.kind],
    ["Failure Policy", 130, (policy) => policy.getFailurePolicy()],
    ["Reinvocation", 130, (policy) => policy.getReinvocationPolicy()],
  ],
});

/**
 * The same kind goes out under two names, TableId and TableKind, so both hold one value.
 */
export const {
  kind: mutatingAdmissionPoliciesTableId,
  kind: mutatingAdmissionPoliciesTableKind,
  columnInjectionToken: mutatingAdmissionPoliciesColumnInjectionToken,
  showTabBunch: showMutatingAdmissionPoliciesTabBunch,
  showTabInjectionToken: showMutatingAdmissionPoliciesTabInjectionToken,
} = mutatingAdmissionPoliciesBunch;

/**
 * The reference takes only the policy's name from the binding; the kind is fixed by the list,
 * since a mutating binding refers to a mutating policy. Params shows a name alone, so a binding
 * that picks its parameters by selector has nothing there.
 */
export const mutatingAdmissionPolicyBindingsBunch = getKindView(
  mutatingAdmissionPolicyBindingsKindBunch,
  {
    columns: [
      getReferenceColumn("Policy", 260, (binding: MutatingAdmissionPolicyBinding) => ({
        apiVersion,
        kind: MutatingAdmissionPolicy.kind,
        name: binding.getPolicyName() ?? "",
      })),
      ["Params", 180, (binding) => binding.getParamRef()?.name],
    ],
  },
);

export const {
  kind: mutatingAdmissionPolicyBindingsTableId,
  kind: mutatingAdmissionPolicyBindingsTableKind,
  columnInjectionToken: mutatingAdmissionPolicyBindingsColumnInjectionToken,
  showTabBunch: showMutatingAdmissionPolicyBindingsTabBunch,
  showTabInjectionToken: showMutatingAdmissionPolicyBindingsTabInjectionToken,
} = mutatingAdmissionPolicyBindingsBunch;

export const validatingAdmissionPoliciesBunch = getKindView(validatingAdmissionPoliciesKindBunch, {
  columns: [
    ["Validations", 110, (policy) => policy.getValidations().length],
    ["Param Kind", 180, (policy) => policy.getParamKind()?.kind],
    ["Failure Policy", 130, (policy) => policy.getFailurePolicy()],
  ],
});

export const {
  kind: validatingAdmissionPoliciesTableId,
  kind: validatingAdmissionPoliciesTableKind,
  columnInjectionToken: validatingAdmissionPoliciesColumnInjectionToken,
  showTabBunch: showValidatingAdmissionPoliciesTabBunch,
  showTabInjectionToken: showValidatingAdmissionPoliciesTabInjectionToken,
} = validatingAdmissionPoliciesBunch;

/**
 * Besides the reference to a validating policy, this list has a column for the validation actions,
 * which the list of mutating bindings does without.
 */
export const validatingAdmissionPolicyBindingsBunch = getKindView(
  validatingAdmissionPolicyBindingsKindBunch,
  {
    columns: [
      getReferenceColumn("Policy", 260, (binding: ValidatingAdmissionPolicyBinding) => ({
        apiVersion,
        kind: ValidatingAdmissionPolicy.kind,
        name: binding.getPolicyName() ?? "",
      })),
      ["Actions", 140, (binding) => binding.getValidationActions()],
      ["Params", 180, (binding) => binding.getParamRef()?.name],
    ],
  },
);

export const {
  kind: validatingAdmissionPolicyBindingsTableId,
  kind: validatingAdmissionPolicyBindingsTableKind,
  columnInjectionToken: validatingAdmissionPolicyBindingsColumnInjectionToken,
  showTabBunch: showValidatingAdmissionPolicyBindingsTabBunch,
  showTabInjectionToken: showValidatingAdmissionPolicyBindingsTabInjectionToken,
} = validatingAdmissionPolicyBindingsBunch;
