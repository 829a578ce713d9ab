/*
 * Builds the details of validating and mutating admission policies. Both take their sections from
 * getSections, which adds what a kind has of its own to the shared ones, and lists of expressions
 * go through getExpressionsSection. The order numbers fix the places: 10 to 14 for the shared
 * sections in front, 20 and 25 for a kind's own, 30 for the bindings.
 */
import type { AdmissionPolicy } from "#kube/kinds/admission-policies/admission-policy.ts";
import {
  type MutatingAdmissionPolicy,
  mutatingAdmissionPoliciesKindBunch,
} from "#kube/kinds/admission-policies/mutating-admission-policy.ts";
import {
  type ValidatingAdmissionPolicy,
  validatingAdmissionPoliciesKindBunch,
} from "#kube/kinds/admission-policies/validating-admission-policy.ts";
import { CelExpression } from "#resources/details/page/cel-expression.tsx";
import { type DetailsSection, getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toConditions, toLines } from "#resources/details/page/values.tsx";
import { Div } from "#ui/elements/elements.ts";
import { BindingsOfPolicy } from "./bindings-of-policy.tsx";
import { MatchedObjects } from "./matched-objects.tsx";

/** Expressions one below the other, each under its name. */
const getExpressionsSection = <Policy extends AdmissionPolicy>(
  title: string,
  orderNumber: number,
  getExpressions: (
    policy: Policy,
  ) => readonly { readonly name?: string | undefined; readonly expression: string }[],
): DetailsSection<Policy> => ({
  title,
  orderNumber,
  // The list is worked out here and again in Component, so getExpressions should be cheap and free
  // of side effects.
  isVisible: (policy) => getExpressions(policy).length > 0,
  // Names can be missing or repeat, so the position serves as the key.
  Component: ({ object }) => (
    <Div $flex={{ direction: "vertical", gap: "s" }} $padding="s">
      {getExpressions(object).map(({ name, expression }, index) => (
        <CelExpression key={String(index)} label={name} source={expression} />
      ))}
    </Div>
  ),
});

/** What both kinds of policies have, around what each does. */
const getSections = <Policy extends AdmissionPolicy>(
  ...own: readonly DetailsSection<Policy>[]
): readonly DetailsSection<Policy>[] => [
  {
    title: "Applies To",
    orderNumber: 10,
    // A policy without match constraints gets no such section, so the fallback in Component only
    // satisfies the type.
    isVisible: (policy) => policy.getMatchConstraints() !== undefined,
    Component: ({ object }) => <MatchedObjects resources={object.getMatchConstraints() ?? {}} />,
  },
  getExpressionsSection("Match Conditions", 12, (policy) => policy.getMatchConditions()),
  getExpressionsSection("Variables", 14, (policy) => policy.getVariables()),
  ...own,
  { title: "Bindings", orderNumber: 30, Component: BindingsOfPolicy },
];

/**
 * A parameter kind of ConfigMap in v1 gives "ConfigMap (v1)"; a policy without one gives
 * undefined.
 */
const getParamKind = (policy: AdmissionPolicy) => {
  const { apiVersion, kind } = policy.getParamKind() ?? {};

  return kind && `${kind} (${apiVersion})`;
};

/**
 * A validation is labelled by its message, or else by the expression that makes the message, with
 * the reason behind it: "Too many replicas (Invalid)". With none of these the label is an empty
 * text. The warnings come from the type check in the status, which may be missing, hence the
 * optional access.
 */
export const validatingAdmissionPolicyDetailsInjectable = getKindDetails(
  validatingAdmissionPoliciesKindBunch,
  {
    firstRows: [
      ["Failure Policy", ({ object }) => object.getFailurePolicy()],
      ["Parameters", ({ object }) => getParamKind(object)],
      ["Conditions", ({ object }) => toConditions(object.getConditions())],
      [
        "Warnings",
        ({ object }) =>
          toLines(
            object.status?.typeChecking?.expressionWarnings?.map(
              ({ fieldRef, warning }) => `${fieldRef}: ${warning}`,
            ),
          ),
      ],
    ],
    sections: getSections(
      getExpressionsSection<ValidatingAdmissionPolicy>("Validations", 20, (policy) =>
        policy.getValidations().map(({ expression, message, messageExpression, reason }) => ({
          expression,
          name: [message ?? messageExpression, reason && `(${reason})`].filter(Boolean).join(" "),
        })),
      ),
      getExpressionsSection<ValidatingAdmissionPolicy>("Audit Annotations", 25, (policy) =>
        policy
          .getAuditAnnotations()
          .map(({ key, valueExpression }) => ({ name: key, expression: valueExpression })),
      ),
    ),
  },
);

/**
 * A mutation carries its expression in applyConfiguration or in jsonPatch. The first that is
 * present is taken, and patchType, used as the label, tells which form it is.
 */
export const mutatingAdmissionPolicyDetailsInjectable = getKindDetails(
  mutatingAdmissionPoliciesKindBunch,
  {
    firstRows: [
      ["Failure Policy", ({ object }) => object.getFailurePolicy()],
      ["Reinvocation Policy", ({ object }) => object.getReinvocationPolicy()],
      ["Parameters", ({ object }) => getParamKind(object)],
    ],
    sections: getSections(
      getExpressionsSection<MutatingAdmissionPolicy>("Mutations", 20, (policy) =>
        policy.getMutations().map(({ patchType, applyConfiguration, jsonPatch }) => ({
          name: patchType,
          expression: (applyConfiguration ?? jsonPatch)?.expression ?? "",
        })),
      ),
    ),
  },
);
