import type { Condition } from "kubernetes-types/meta/v1.d.ts";
import type { Route } from "#kube/kinds/gateway-api/routes.ts";

/**
 * The status of a condition in a word, as the controller sees it: "Accepted", "Not Accepted", or nothing so
 * far.
 */
export const getConditionStatus = (conditions: readonly Condition[], type: string): string => {
  const status = conditions.find((condition) => condition.type === type)?.status;

  if (status === "True") {
    return type;
  }

  return status === "False" ? `Not ${type}` : "Pending";
};

const isFalse = (conditions: readonly Condition[], wanted: string) =>
  conditions.some(({ type, status }) => type === wanted && status === "False");

/** The worst that any of its gateways has to say. */
export const getRouteStatus = (route: Route): string => {
  const parents = route.getParentStatuses().map(({ conditions = [] }) => conditions);

  if (parents.some((conditions) => isFalse(conditions, "Accepted"))) {
    return "Not Accepted";
  }

  if (parents.some((conditions) => isFalse(conditions, "ResolvedRefs"))) {
    return "Unresolved";
  }

  return parents.length >= Math.max(route.getParentRefs().length, 1) ? "Accepted" : "Pending";
};
