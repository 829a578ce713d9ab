import {
  VerticalPodAutoscaler,
  verticalPodAutoscalerStoreInjectionToken,
} from "#kube/kinds/vertical-pod-autoscaler/vertical-pod-autoscaler.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const verticalPodAutoscalerBunch = getKindList({
  id: "vertical-pod-autoscalers",
  kindClass: VerticalPodAutoscaler,
  storeInjectionToken: verticalPodAutoscalerStoreInjectionToken,
  columns: [
    [
      "Target",
      220,
      ({ spec: { targetRef } }) => targetRef && `${targetRef.kind}/${targetRef.name}`,
    ],
    ["Mode", 100, (autoscaler) => autoscaler.getMode()],
    ["Status", 200, (autoscaler) => autoscaler.getReadyConditions().map(({ type }) => type)],
  ],
});

export const verticalPodAutoscalerTableId = verticalPodAutoscalerBunch.kind;
export const verticalPodAutoscalerColumnInjectionToken =
  verticalPodAutoscalerBunch.contributables.columnInjectionToken;
