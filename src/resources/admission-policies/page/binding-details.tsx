import type { AdmissionPolicyBinding } from "#kube/kinds/admission-policies/admission-policy.ts";
import {
  MutatingAdmissionPolicy,
  MutatingAdmissionPolicyBinding,
} from "#kube/kinds/admission-policies/mutating-admission-policy.ts";
import {
  ValidatingAdmissionPolicy,
  ValidatingAdmissionPolicyBinding,
} from "#kube/kinds/admission-policies/validating-admission-policy.ts";
import { formatSelector } from "#resources/details/page/format-selector.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toLink } from "#resources/details/page/values.tsx";
import { MatchedObjects } from "./matched-objects.tsx";

const getBindingDetails = <Binding extends AdmissionPolicyBinding>(
  kindClass: Parameters<typeof getKindDetails<Binding>>[0],
  policyKind: string,
  getActions: (binding: Binding) => readonly string[] = () => [],
) =>
  getKindDetails<Binding>(kindClass, {
    firstRows: [
      [
        "Policy",
        ({ object, ...tab }) =>
          toLink("admissionregistration.k8s.io/v1", policyKind, object.getPolicyName(), tab),
      ],
      ["Actions", ({ object }) => getActions(object)],
      [
        "Parameters",
        ({ object }) => {
          const { name, namespace, selector, parameterNotFoundAction } = object.getParamRef() ?? {};
          const which = name ?? (selector && `All with ${formatSelector(selector)}`);

          return (
            which &&
            `${[namespace, which].filter(Boolean).join("/")}, otherwise ${parameterNotFoundAction}`
          );
        },
      ],
    ],
    sections: [
      {
        title: "Applies To",
        orderNumber: 10,
        isVisible: (binding) => binding.getMatchResources() !== undefined,
        Component: ({ object }) => <MatchedObjects resources={object.getMatchResources() ?? {}} />,
      },
    ],
  });

export const validatingBindingDetailsInjectable = getBindingDetails(
  ValidatingAdmissionPolicyBinding,
  ValidatingAdmissionPolicy.kind,
  (binding) => binding.getValidationActions(),
);
export const mutatingBindingDetailsInjectable = getBindingDetails(
  MutatingAdmissionPolicyBinding,
  MutatingAdmissionPolicy.kind,
);
