/*
 * Models the lists in which drivers publish their devices, and declares their API and store. A
 * slice belongs to the cluster, not to a namespace, and tells by its spec which driver and pool
 * the devices are from and which nodes can reach them.
 */
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareClusterKind } from "../declare-kind.ts";

/**
 * The value stands in the one field that fits its type, so a reader has to look which of the four
 * is set.
 */
type Attribute = {
  readonly string?: string;
  readonly int?: number;
  readonly bool?: boolean;
  readonly version?: string;
};

export type Device = {
  readonly name: string;
  readonly attributes?: Readonly<Record<string, Attribute>>;
  readonly capacity?: Readonly<Record<string, { readonly value: string }>>;
};

/**
 * A pool may be spread over several slices. `resourceSliceCount` tells how many make it complete,
 * and slices with an older `generation` are outdated.
 */
type Pool = {
  readonly name: string;
  readonly generation?: number;
  readonly resourceSliceCount?: number;
};

type ResourceSliceSpec = {
  readonly driver: string;
  readonly pool: Pool;
  readonly nodeName?: string;
  readonly allNodes?: boolean;
  readonly devices?: readonly Device[];
};

/** Some of the devices that a driver offers. */
export class ResourceSlice extends KubeObject<ResourceSliceSpec> {
  static readonly kind = "ResourceSlice";
  static readonly namespaced = false;
  static readonly apiBase = "/apis/resource.k8s.io/v1/resourceslices";

  getDriver(): string | undefined {
    return this.spec.driver;
  }

  getPool(): Pool | undefined {
    return this.spec.pool;
  }

  getNodeName(): string | undefined {
    return this.spec.nodeName;
  }

  /**
   * An absent flag counts as false. That doesn't imply that `getNodeName` gives a name, since both
   * fields are optional.
   */
  appliesToAllNodes(): boolean {
    return this.spec.allNodes ?? false;
  }

  getDevices(): readonly Device[] {
    return this.spec.devices ?? [];
  }
}

export const resourceSlicesKindBunch = declareClusterKind(ResourceSlice, {
  api: { checkPreferredVersion: true },
});
export const resourceSliceStoreInjectionToken = resourceSlicesKindBunch.storeInjectionToken;
