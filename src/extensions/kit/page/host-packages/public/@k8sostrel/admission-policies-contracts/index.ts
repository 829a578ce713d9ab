export {
  mutatingAdmissionPoliciesTableKind,
  mutatingAdmissionPolicyBindingsTableKind,
  validatingAdmissionPoliciesTableKind,
  validatingAdmissionPolicyBindingsTableKind,
} from "#resources/admission-policies/page/lists.ts";
