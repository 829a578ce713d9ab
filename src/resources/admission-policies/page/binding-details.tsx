/*
 * Builds the details of validating and mutating policy bindings from one shared layout: rows for
 * the policy, the actions and the parameters, then a section with the objects the binding applies
 * to. The two exports differ in the kind that the policy link points to and in whether there are
 * actions to show.
 */
import type { AdmissionPolicyBinding } from "#kube/kinds/admission-policies/admission-policy.ts";
import {
  MutatingAdmissionPolicy,
  mutatingAdmissionPolicyBindingsKindBunch,
} from "#kube/kinds/admission-policies/mutating-admission-policy.ts";
import {
  ValidatingAdmissionPolicy,
  validatingAdmissionPolicyBindingsKindBunch,
} from "#kube/kinds/admission-policies/validating-admission-policy.ts";
import type { DeclaredKind } from "#kube/kinds/declare-kind.ts";
import { formatSelector } from "#resources/details/page/format-selector.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toLink } from "#resources/details/page/values.tsx";
import { MatchedObjects } from "./matched-objects.tsx";

const getBindingDetails = <Binding extends AdmissionPolicyBinding>(
  bindings: Pick<DeclaredKind<Binding>, "kindClass">,
  policyKind: string,
  getActions: (binding: Binding) => readonly string[] = () => [],
) =>
  getKindDetails(bindings, {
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
          // Without a parameter reference these are undefined, and the row gets no value.
          const { name, namespace, selector, parameterNotFoundAction } = object.getParamRef() ?? {};
          const which = name ?? (selector && `All with ${formatSelector(selector)}`);

          // A reference to "limits" in namespace "default" with the action Deny reads
          // "default/limits, otherwise Deny". Without a namespace the slash goes too.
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
        // The fallback only satisfies the type, since the section is not visible without match
        // resources.
        Component: ({ object }) => <MatchedObjects resources={object.getMatchResources() ?? {}} />,
      },
    ],
  });

export const validatingBindingDetailsInjectable = getBindingDetails(
  validatingAdmissionPolicyBindingsKindBunch,
  ValidatingAdmissionPolicy.kind,
  (binding) => binding.getValidationActions(),
);
/**
 * Mutating bindings pass no getActions, so the default gives an empty list for the Actions row.
 */
export const mutatingBindingDetailsInjectable = getBindingDetails(
  mutatingAdmissionPolicyBindingsKindBunch,
  MutatingAdmissionPolicy.kind,
);
