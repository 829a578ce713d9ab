/*
 * Describes the usage readings of pods from the metrics API and declares an API for them, but no
 * store.
 */
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareApi } from "../declare-kind.ts";

export type ContainerMetrics = {
  readonly name: string;
  /** Quantities: `{ cpu: "5m", memory: "12Mi" }` */
  readonly usage: Readonly<Record<string, string>>;
};

export class PodMetrics extends KubeObject {
  static readonly kind = "PodMetrics";
  static readonly namespaced = true;
  static readonly apiBase = "/apis/metrics.k8s.io/v1beta1/pods";
  /**
   * `declare` adds a type only; a plain field could reset what the base constructor has set.
   */
  declare readonly timestamp: string;
  declare readonly window: string;
  declare readonly containers: readonly ContainerMetrics[];
}

export const podMetrics = declareApi(PodMetrics);
export const podMetricsApiInjectionToken = podMetrics.apiInjectionToken;
