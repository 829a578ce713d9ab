/*
 * Describes config maps and declares their API and store for injection.
 */
import type { ConfigMap as Document } from "kubernetes-types/core/v1.d.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareNamespacedKind } from "../declare-kind.ts";

export class ConfigMap extends KubeObject {
  static readonly kind = "ConfigMap";
  static readonly namespaced = true;
  static readonly apiBase = "/api/v1/configmaps";
  declare readonly data?: Document["data"];
  declare readonly binaryData?: Document["binaryData"];
  declare readonly immutable?: boolean;

  /**
   * Text keys come first, then binary ones. Either part may be absent, as spreading undefined adds
   * nothing, and a key in both would be listed once.
   */
  getKeys(): readonly string[] {
    return Object.keys({ ...this.data, ...this.binaryData });
  }
}

export const configMapKindBunch = declareNamespacedKind(ConfigMap);
export const configMapApiInjectionToken = configMapKindBunch.apiInjectionToken;
export const configMapStoreInjectionToken = configMapKindBunch.storeInjectionToken;
