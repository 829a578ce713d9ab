/*
 * Models the cluster-wide classes from which devices are requested, and declares their API and
 * store. The selector and configuration types are shared with resource claims, which use the same
 * shapes. Lists that are absent from the spec are read as empty.
 */
import { compact, uniq } from "es-toolkit";
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareClusterKind } from "../declare-kind.ts";

/** Chooses devices by an expression in CEL. */
export type DeviceSelector = { readonly cel?: { readonly expression: string } };

/** Settings for the driver of a device, of which the cluster knows nothing. */
export type DeviceConfiguration = {
  readonly opaque?: { readonly driver: string; readonly parameters?: unknown };
};

type DeviceClassSpec = {
  readonly selectors?: readonly DeviceSelector[];
  readonly config?: readonly DeviceConfiguration[];
  readonly extendedResourceName?: string;
};

export class DeviceClass extends KubeObject<DeviceClassSpec> {
  static readonly kind = "DeviceClass";
  static readonly namespaced = false;
  static readonly apiBase = "/apis/resource.k8s.io/v1/deviceclasses";

  getSelectors(): readonly DeviceSelector[] {
    return this.spec.selectors ?? [];
  }

  getConfig(): readonly DeviceConfiguration[] {
    return this.spec.config ?? [];
  }

  getExtendedResourceName(): string | undefined {
    return this.spec.extendedResourceName;
  }

  /**
   * Only the configuration is looked at, so selectors add no driver. Entries without `opaque` drop
   * out and repeats merge: entries for a, none, b and a give a and b, in the order of their first
   * appearance.
   */
  getDrivers(): readonly string[] {
    return uniq(compact(this.getConfig().map(({ opaque }) => opaque?.driver)));
  }
}

export const deviceClassesKindBunch = declareClusterKind(DeviceClass, {
  api: { checkPreferredVersion: true },
});
export const deviceClassStoreInjectionToken = deviceClassesKindBunch.storeInjectionToken;
