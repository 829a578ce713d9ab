import type { LabelSelector } from "kubernetes-types/meta/v1.d.ts";
import { stringifyLabels } from "#kube/api/kube-object.ts";

/** "tier in (a, b)", "no legacy" */
export const formatExpressions = (
  expressions: LabelSelector["matchExpressions"] = [],
): readonly string[] =>
  expressions.map(({ key, operator, values = [] }) =>
    values.length > 0
      ? `${key} ${operator === "NotIn" ? "not in" : "in"} (${values.join(", ")})`
      : `${operator === "DoesNotExist" ? "no " : ""}${key}`,
  );

/** "app=web, tier in (a, b)" */
export const formatSelector = ({ matchLabels, matchExpressions }: LabelSelector = {}): string =>
  [...stringifyLabels(matchLabels), ...formatExpressions(matchExpressions)].join(", ") ||
  "any labels";
