import { getFeature } from "#core/container/features/feature.ts";
import { configGroupId } from "#kube/clusters/entities/contracts.ts";
import { entitySourceKubernetesResourceFeature } from "#kube/clusters/entities/main/feature.ts";
import { getNavigatorGroupBunch } from "#resources/registering/main/navigator-group.ts";

const group = "/apis/admissionregistration.k8s.io";

/** Shows admission policies in the navigator, in the configuration of the clusters that have them. */
export const admissionPoliciesNavigatorSourceFeature = getFeature({
  id: "admission-policies-source",
  register: (di) =>
    di.register(
      getNavigatorGroupBunch({
        groupId: "admission-policies",
        name: "Admission Policies",
        parentGroupId: configGroupId,
        pages: {
          "mutating-admission-policies": `${group}/mutatingadmissionpolicies`,
          "mutating-admission-policy-bindings": `${group}/mutatingadmissionpolicybindings`,
          "validating-admission-policies": `${group}/validatingadmissionpolicies`,
          "validating-admission-policy-bindings": `${group}/validatingadmissionpolicybindings`,
        },
      }),
    ),
  dependencies: [entitySourceKubernetesResourceFeature],
});
