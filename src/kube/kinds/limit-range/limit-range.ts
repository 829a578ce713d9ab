/*
 * Describes limit ranges as a namespaced kind and sorts their limits by what they apply to. The
 * public getters differ only in the type that they hand to one private filter.
 */
import type { LimitRangeItem, LimitRangeSpec } from "kubernetes-types/core/v1.d.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareNamespacedKind } from "../declare-kind.ts";

export class LimitRange extends KubeObject<LimitRangeSpec> {
  static readonly kind = "LimitRange";
  static readonly namespaced = true;
  static readonly apiBase = "/api/v1/limitranges";

  getContainerLimits(): readonly LimitRangeItem[] {
    return this.#getLimits("Container");
  }

  getPodLimits(): readonly LimitRangeItem[] {
    return this.#getLimits("Pod");
  }

  getPVCLimits(): readonly LimitRangeItem[] {
    return this.#getLimits("PersistentVolumeClaim");
  }

  /**
   * Compares the type exactly, capitals included. Several items of one type are all kept in their
   * order, and a spec without limits gives an empty list.
   */
  #getLimits(wanted: string): readonly LimitRangeItem[] {
    return (this.spec.limits ?? []).filter(({ type }) => type === wanted);
  }
}

export const limitRangeKindBunch = declareNamespacedKind(LimitRange);
export const limitRangeApiInjectionToken = limitRangeKindBunch.apiInjectionToken;
export const limitRangeStoreInjectionToken = limitRangeKindBunch.storeInjectionToken;
