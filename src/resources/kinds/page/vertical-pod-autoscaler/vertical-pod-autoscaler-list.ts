/*
 * Defines the list of vertical pod autoscalers, with a link to the workload each one targets, its
 * mode and the types of its ready conditions.
 */
import {
  VerticalPodAutoscaler,
  verticalPodAutoscalerStoreInjectionToken,
} from "#kube/kinds/vertical-pod-autoscaler/vertical-pod-autoscaler.ts";
import { verticalPodAutoscalersTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { getReferenceColumn } from "#resources/lists/page/reference-links.tsx";

/**
 * The order of the spread matters for the target. "apps/v1" comes first, so a version in the
 * reference overrides it, and the namespace comes last, because a target lives in its autoscaler's
 * namespace. Without a target the getter returns undefined before building a reference.
 */
export const verticalPodAutoscalerBunch = getKindList({
  id: verticalPodAutoscalersTableKind,
  kindClass: VerticalPodAutoscaler,
  storeInjectionToken: verticalPodAutoscalerStoreInjectionToken,
  columns: [
    getReferenceColumn(
      "Target",
      200,
      ({ spec: { targetRef }, metadata: { namespace } }: VerticalPodAutoscaler) =>
        targetRef && { apiVersion: "apps/v1", ...targetRef, namespace },
    ),
    ["Mode", 100, (autoscaler) => autoscaler.getMode()],
    ["Status", 220, (autoscaler) => autoscaler.getReadyConditions().map(({ type }) => type)],
  ],
});

/**
 * Read from the bunch, so it follows the id given above.
 */
export const verticalPodAutoscalerTableId = verticalPodAutoscalerBunch.kind;
export const verticalPodAutoscalerColumnInjectionToken =
  verticalPodAutoscalerBunch.contributables.columnInjectionToken;
