/*
 * Finds the bindings that name a policy and lists them as links in the details of that policy. The
 * index reads the stores of both kinds of bindings, and the component asks it with the kind and
 * name of the object shown. As an observer, the component renders again when the bindings it has
 * read change.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import type {
  AdmissionPolicy,
  AdmissionPolicyBinding,
} from "#kube/kinds/admission-policies/admission-policy.ts";
import { mutatingAdmissionPolicyBindingsKindBunch } from "#kube/kinds/admission-policies/mutating-admission-policy.ts";
import { validatingAdmissionPolicyBindingsKindBunch } from "#kube/kinds/admission-policies/validating-admission-policy.ts";
import { declareIndex } from "#kube/kinds/declare-index.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { KubeObjectDetailsLink } from "#resources/details/page/links.tsx";
import { toLines } from "#resources/details/page/values.tsx";
import { NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";

export const bindingsOfAdmissionPolicy = declareIndex({
  id: "bindings-of-admission-policy",
  names: ["kind", "policy"],
  stores: [
    mutatingAdmissionPolicyBindingsKindBunch.storeInjectionToken,
    validatingAdmissionPolicyBindingsKindBunch.storeInjectionToken,
  ],
  // The stores arrive in the order in which they are listed above. The kind is part of the key
  // because a mutating and a validating policy may share a name: for MutatingAdmissionPolicy only
  // bindings of kind MutatingAdmissionPolicyBinding pass.
  find: ([mutating, validating], { kind, policy }): readonly AdmissionPolicyBinding[] =>
    [...mutating.items, ...validating.items].filter(
      (binding) => binding.kind === `${kind}Binding` && binding.getPolicyName() === policy,
    ),
});

/** A policy does nothing by itself. */
export const BindingsOfPolicy = observer(({ object, ...tab }: DetailsProps<AdmissionPolicy>) => {
  const getBindings = useInject(bindingsOfAdmissionPolicy.forInjectionToken, tab);
  const bindings = getBindings({ kind: object.kind, policy: object.getName() }).get();

  return (
    <NoItemsDetailItem>
      {toLines(bindings.map((binding) => <KubeObjectDetailsLink object={binding} {...tab} />)) ||
        "Nothing binds this policy, so it is not in force."}
    </NoItemsDetailItem>
  );
});
