/*
 * Defines the VerticalPodAutoscaler kind, a custom resource, so its spec and status are typed here
 * by hand. The spec says what to scale and within which bounds, and the status holds conditions
 * and recommendations for each container. The class reads the mode, and passes conditions through
 * a shared helper before filtering them.
 */
import type { CrossVersionObjectReference } from "kubernetes-types/autoscaling/v1.d.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareNamespacedKind } from "../declare-kind.ts";
import { getReadableConditions, type ReadableCondition } from "../readable-conditions.ts";

/**
 * Amounts by resource name, as Kubernetes writes them, such as "250m" for `cpu`.
 */
type Quantities = Readonly<Record<string, string>>;

export type ContainerPolicy = {
  readonly containerName?: string;
  /** "Auto" or "Off" */
  readonly mode?: string;
  readonly minAllowed?: Quantities;
  readonly maxAllowed?: Quantities;
  readonly controlledResources?: readonly string[];
  /** "RequestsAndLimits" or "RequestsOnly" */
  readonly controlledValues?: string;
};

type VerticalPodAutoscalerSpec = {
  readonly targetRef?: CrossVersionObjectReference;
  readonly updatePolicy?: { readonly updateMode?: string; readonly minReplicas?: number };
  readonly resourcePolicy?: { readonly containerPolicies?: readonly ContainerPolicy[] };
};

export type ContainerRecommendation = {
  readonly containerName?: string;
  readonly target?: Quantities;
  readonly lowerBound?: Quantities;
  readonly upperBound?: Quantities;
  /**
   * What would be recommended without the bounds of the container policy, so it can lie outside
   * `minAllowed` and `maxAllowed`.
   */
  readonly uncappedTarget?: Quantities;
};

type VerticalPodAutoscalerStatus = {
  /**
   * Taken from the helper's own parameter, so that what getConditions passes on fits it by type.
   */
  readonly conditions?: Parameters<typeof getReadableConditions>[0];
  readonly recommendation?: {
    readonly containerRecommendations?: readonly ContainerRecommendation[];
  };
};

export class VerticalPodAutoscaler extends KubeObject<
  VerticalPodAutoscalerSpec,
  VerticalPodAutoscalerStatus
> {
  static readonly kind = "VerticalPodAutoscaler";
  static readonly namespaced = true;
  static readonly apiBase = "/apis/autoscaling.k8s.io/v1/verticalpodautoscalers";

  /**
   * A missing policy and a policy without a mode both read as "Auto".
   */
  getMode(): string {
    return this.spec.updatePolicy?.updateMode ?? "Auto";
  }

  getConditions(): readonly ReadableCondition[] {
    return getReadableConditions(this.status?.conditions);
  }

  /**
   * Filters by the flag that the helper sets, not by the raw status, so what counts as ready is
   * decided there.
   */
  getReadyConditions(): readonly ReadableCondition[] {
    return this.getConditions().filter(({ isReady }) => isReady);
  }
}

export const verticalPodAutoscalerKindBunch = declareNamespacedKind(VerticalPodAutoscaler);
export const verticalPodAutoscalerApiInjectionToken =
  verticalPodAutoscalerKindBunch.apiInjectionToken;
export const verticalPodAutoscalerStoreInjectionToken =
  verticalPodAutoscalerKindBunch.storeInjectionToken;
