/*
 * Adds one navigator group for the two kinds of admission policies and the two kinds of their
 * bindings, below the configuration group. The kind classes themselves are handed over, and the
 * feature for Kubernetes resources as entities is named as a dependency.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { configGroupId } from "#kube/clusters/entities/contracts.ts";
import { entitySourceKubernetesResourceFeature } from "#kube/clusters/entities/main/feature.ts";
import {
  MutatingAdmissionPolicy,
  MutatingAdmissionPolicyBinding,
} from "#kube/kinds/admission-policies/mutating-admission-policy.ts";
import {
  ValidatingAdmissionPolicy,
  ValidatingAdmissionPolicyBinding,
} from "#kube/kinds/admission-policies/validating-admission-policy.ts";
import { getNavigatorGroupBunch } from "#resources/registering/main/navigator-group.ts";

/**
 * Exported so that other code can refer to the group, as this one refers to its parent by
 * configGroupId.
 */
export const admissionPoliciesGroupId = "admission-policies";

/** Shows admission policies in the navigator, in the configuration of the clusters that have them. */
export const admissionPoliciesNavigatorSourceFeature = getFeature({
  id: "admission-policies-source",
  register: (di) =>
    di.register(
      getNavigatorGroupBunch({
        groupId: admissionPoliciesGroupId,
        name: "Admission Policies",
        parentGroupId: configGroupId,
        kinds: [
          MutatingAdmissionPolicy,
          MutatingAdmissionPolicyBinding,
          ValidatingAdmissionPolicy,
          ValidatingAdmissionPolicyBinding,
        ],
      }),
    ),
  dependencies: [entitySourceKubernetesResourceFeature],
});
