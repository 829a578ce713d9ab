import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { admissionPoliciesKubeObjectsFeature } from "#kube/kinds/admission-policies/feature.ts";
import { kubeResourceViewsFeature } from "#resources/registering/page/feature.ts";
import * as bindingDetails from "./binding-details.tsx";
import * as bindingsOfPolicy from "./bindings-of-policy.tsx";
import * as lists from "./lists.ts";
import * as policyDetails from "./policy-details.tsx";

/** Lists and details of the policies by which a cluster checks and changes objects on their way in. */
export const admissionPoliciesResourceFeature = getFeature({
  id: "admission-policies-resource",
  register: (di) =>
    registerInjectablesFromModules(di, [bindingDetails, bindingsOfPolicy, lists, policyDetails]),
  dependencies: [admissionPoliciesKubeObjectsFeature, kubeResourceViewsFeature],
});
