import {
  MutatingAdmissionPolicy,
  MutatingAdmissionPolicyBinding,
  mutatingAdmissionPoliciesKindBunch,
  mutatingAdmissionPolicyBindingsKindBunch,
} from "#kube/kinds/admission-policies/mutating-admission-policy.ts";
import {
  ValidatingAdmissionPolicy,
  ValidatingAdmissionPolicyBinding,
  validatingAdmissionPoliciesKindBunch,
  validatingAdmissionPolicyBindingsKindBunch,
} from "#kube/kinds/admission-policies/validating-admission-policy.ts";
import { getReferenceColumn } from "#resources/lists/page/reference-links.tsx";
import { getKindView } from "#resources/registering/page/kind-view.ts";
import {
  mutatingAdmissionPoliciesTableKind,
  mutatingAdmissionPolicyBindingsTableKind,
  validatingAdmissionPoliciesTableKind,
  validatingAdmissionPolicyBindingsTableKind,
} from "../contracts.ts";

const apiVersion = "admissionregistration.k8s.io/v1";

export const {
  bunch: mutatingAdmissionPoliciesBunch,
  tableId: mutatingAdmissionPoliciesTableId,
  columnInjectionToken: mutatingAdmissionPoliciesColumnInjectionToken,
  showTabBunch: showMutatingAdmissionPoliciesTabBunch,
  showTabInjectionToken: showMutatingAdmissionPoliciesTabInjectionToken,
} = getKindView({
  id: mutatingAdmissionPoliciesTableKind,
  kindClass: MutatingAdmissionPolicy,
  storeInjectionToken: mutatingAdmissionPoliciesKindBunch.storeInjectionToken,
  columns: [
    ["Mutations", 110, (policy) => policy.getMutations().length],
    ["Param Kind", 180, (policy) => policy.getParamKind()?.kind],
    ["Failure Policy", 130, (policy) => policy.getFailurePolicy()],
    ["Reinvocation", 130, (policy) => policy.getReinvocationPolicy()],
  ],
});

export const {
  bunch: mutatingAdmissionPolicyBindingsBunch,
  tableId: mutatingAdmissionPolicyBindingsTableId,
  columnInjectionToken: mutatingAdmissionPolicyBindingsColumnInjectionToken,
  showTabBunch: showMutatingAdmissionPolicyBindingsTabBunch,
  showTabInjectionToken: showMutatingAdmissionPolicyBindingsTabInjectionToken,
} = getKindView({
  id: mutatingAdmissionPolicyBindingsTableKind,
  kindClass: MutatingAdmissionPolicyBinding,
  storeInjectionToken: mutatingAdmissionPolicyBindingsKindBunch.storeInjectionToken,
  columns: [
    getReferenceColumn("Policy", 260, (binding: MutatingAdmissionPolicyBinding) => ({
      apiVersion,
      kind: MutatingAdmissionPolicy.kind,
      name: binding.getPolicyName() ?? "",
    })),
    ["Params", 180, (binding) => binding.getParamRef()?.name],
  ],
});

export const {
  bunch: validatingAdmissionPoliciesBunch,
  tableId: validatingAdmissionPoliciesTableId,
  columnInjectionToken: validatingAdmissionPoliciesColumnInjectionToken,
  showTabBunch: showValidatingAdmissionPoliciesTabBunch,
  showTabInjectionToken: showValidatingAdmissionPoliciesTabInjectionToken,
} = getKindView({
  id: validatingAdmissionPoliciesTableKind,
  kindClass: ValidatingAdmissionPolicy,
  storeInjectionToken: validatingAdmissionPoliciesKindBunch.storeInjectionToken,
  columns: [
    ["Validations", 110, (policy) => policy.getValidations().length],
    ["Param Kind", 180, (policy) => policy.getParamKind()?.kind],
    ["Failure Policy", 130, (policy) => policy.getFailurePolicy()],
  ],
});

export const {
  bunch: validatingAdmissionPolicyBindingsBunch,
  tableId: validatingAdmissionPolicyBindingsTableId,
  columnInjectionToken: validatingAdmissionPolicyBindingsColumnInjectionToken,
  showTabBunch: showValidatingAdmissionPolicyBindingsTabBunch,
  showTabInjectionToken: showValidatingAdmissionPolicyBindingsTabInjectionToken,
} = getKindView({
  id: validatingAdmissionPolicyBindingsTableKind,
  kindClass: ValidatingAdmissionPolicyBinding,
  storeInjectionToken: validatingAdmissionPolicyBindingsKindBunch.storeInjectionToken,
  columns: [
    getReferenceColumn("Policy", 260, (binding: ValidatingAdmissionPolicyBinding) => ({
      apiVersion,
      kind: ValidatingAdmissionPolicy.kind,
      name: binding.getPolicyName() ?? "",
    })),
    ["Actions", 140, (binding) => binding.getValidationActions()],
    ["Params", 180, (binding) => binding.getParamRef()?.name],
  ],
});
