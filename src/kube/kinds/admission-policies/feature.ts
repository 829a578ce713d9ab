/*
 * Registers the admission policies that change objects and those that validate them, each with its
 * kind of binding, as one feature of the container. It names the features for resources, the
 * internal proxy and object stores as its dependencies.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { internalProxyFeature } from "#kube/internal-proxy/feature.ts";
import { kubeResourceFeature } from "#kube/resource-sources/feature.ts";
import { kubeObjectStoreFeature } from "#kube/stores/feature.ts";
import {
  mutatingAdmissionPoliciesKindBunch,
  mutatingAdmissionPolicyBindingsKindBunch,
} from "./mutating-admission-policy.ts";
import {
  validatingAdmissionPoliciesKindBunch,
  validatingAdmissionPolicyBindingsKindBunch,
} from "./validating-admission-policy.ts";

/** The kinds by which clusters check and change objects on their way in. */
export const admissionPoliciesKubeObjectsFeature = getFeature({
  id: "admission-policies-kube-objects",
  // A kind bunch declared in this folder becomes known through this call alone, so a new one has
  // to be added here too.
  register: (di) =>
    di.register(
      mutatingAdmissionPoliciesKindBunch,
      mutatingAdmissionPolicyBindingsKindBunch,
      validatingAdmissionPoliciesKindBunch,
      validatingAdmissionPolicyBindingsKindBunch,
    ),
  dependencies: [kubeResourceFeature, internalProxyFeature, kubeObjectStoreFeature],
});
