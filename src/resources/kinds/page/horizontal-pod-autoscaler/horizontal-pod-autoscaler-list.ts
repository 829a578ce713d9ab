import {
  HorizontalPodAutoscaler,
  horizontalPodAutoscalerStoreInjectionToken,
} from "#kube/kinds/horizontal-pod-autoscaler/horizontal-pod-autoscaler.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const horizontalPodAutoscalerBunch = getKindList({
  id: "horizontal-pod-autoscalers",
  kindClass: HorizontalPodAutoscaler,
  storeInjectionToken: horizontalPodAutoscalerStoreInjectionToken,
  columns: [
    [
      "Target",
      220,
      ({ spec: { scaleTargetRef } }) =>
        scaleTargetRef && `${scaleTargetRef.kind}/${scaleTargetRef.name}`,
    ],
    ["Min pods", 90, (autoscaler) => autoscaler.getMinPods()],
    ["Max pods", 90, (autoscaler) => autoscaler.getMaxPods()],
    ["Replicas", 90, (autoscaler) => autoscaler.getReplicas()],
    ["Status", 160, (autoscaler) => autoscaler.getReadyConditions().map(({ type }) => type)],
  ],
});

export const horizontalPodAutoscalerTableId = horizontalPodAutoscalerBunch.kind;
export const horizontalPodAutoscalerColumnInjectionToken =
  horizontalPodAutoscalerBunch.contributables.columnInjectionToken;
