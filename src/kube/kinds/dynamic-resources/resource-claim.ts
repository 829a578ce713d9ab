/*
 * Models claims for devices from request to allocation, and declares their API and store. The spec
 * holds what is wanted; the status holds what was given, who has reserved it and what drivers
 * report. The getters turn absent parts into empty lists, and the state text is derived from the
 * allocation and the reservations together. Templates reuse the spec and request types.
 */
import { uniq } from "es-toolkit";
import type { Condition } from "kubernetes-types/meta/v1.d.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareNamespacedKind } from "../declare-kind.ts";
import type { DeviceConfiguration, DeviceSelector } from "./device-class.ts";

type WantedDevices = {
  readonly deviceClassName: string;
  readonly selectors?: readonly DeviceSelector[];
  /** "ExactCount" or "All" */
  readonly allocationMode?: string;
  /**
   * Goes with the mode "ExactCount"; Kubernetes takes 1 when it is absent.
   */
  readonly count?: number;
  readonly adminAccess?: boolean;
};

/**
 * A request uses either `exactly` or `firstAvailable`. The alternatives of the latter are in order
 * of preference and have names of their own.
 */
export type DeviceRequest = {
  readonly name: string;
  readonly exactly?: WantedDevices;
  /** The first of these that the cluster can give. */
  readonly firstAvailable?: readonly (WantedDevices & { readonly name: string })[];
};

export type ResourceClaimSpec = {
  readonly devices?: {
    readonly requests?: readonly DeviceRequest[];
    readonly config?: readonly DeviceConfiguration[];
  };
};

/** A device that the claim was given. */
export type AllocatedDevice = {
  /**
   * Names the request in the spec that this device fulfils.
   */
  readonly request: string;
  readonly driver: string;
  readonly pool: string;
  readonly device: string;
};

/**
 * Whoever may use the claim at present, normally a pod. The `uid` tells it from a later object of
 * the same name.
 */
type Consumer = {
  readonly apiGroup?: string;
  readonly resource: string;
  readonly name: string;
  readonly uid: string;
};

/**
 * Identified by driver, pool and device together. It has no `request`, so a status is matched to
 * an allocation result by those three fields.
 */
type DeviceStatus = Omit<AllocatedDevice, "request"> & {
  readonly conditions?: readonly Condition[];
  readonly networkData?: {
    readonly interfaceName?: string;
    readonly ips?: readonly string[];
    readonly hardwareAddress?: string;
  };
};

type ResourceClaimStatus = {
  readonly allocation?: { readonly devices?: { readonly results?: readonly AllocatedDevice[] } };
  readonly reservedFor?: readonly Consumer[];
  readonly devices?: readonly DeviceStatus[];
};

/**
 * Lists the classes of all alternatives, since it isn't known beforehand which of them the cluster
 * will pick. `exactly` takes precedence over `firstAvailable`, repeated classes appear once, and
 * an undefined spec gives an empty list.
 */
export const getRequestedDeviceClassNames = (spec: ResourceClaimSpec | undefined) =>
  uniq(
    (spec?.devices?.requests ?? []).flatMap(({ exactly, firstAvailable = [] }) =>
      (exactly ? [exactly] : firstAvailable).map(({ deviceClassName }) => deviceClassName),
    ),
  );

/** Asks for devices, such as GPUs, for the pods that name it. */
export class ResourceClaim extends KubeObject<ResourceClaimSpec, ResourceClaimStatus> {
  static readonly kind = "ResourceClaim";
  static readonly namespaced = true;
  static readonly apiBase = "/apis/resource.k8s.io/v1/resourceclaims";

  getDeviceRequests(): readonly DeviceRequest[] {
    return this.spec.devices?.requests ?? [];
  }

  /**
   * The presence of the allocation decides, not its content: an empty object, without any device
   * results, counts as allocated.
   */
  isAllocated(): boolean {
    return this.status?.allocation !== undefined;
  }

  getAllocatedDeviceResults(): readonly AllocatedDevice[] {
    return this.status?.allocation?.devices?.results ?? [];
  }

  getReservedFor(): readonly Consumer[] {
    return this.status?.reservedFor ?? [];
  }

  getDeviceStatuses(): readonly DeviceStatus[] {
    return this.status?.devices ?? [];
  }

  /**
   * Allocation is checked first, so reservations show only on an allocated claim: two consumers
   * give "Allocated (reserved: 2)", none gives "Allocated", and without an allocation it is
   * "Pending".
   */
  getState(): string {
    const { length } = this.getReservedFor();

    if (!this.isAllocated()) {
      return "Pending";
    }

    return length > 0 ? `Allocated (reserved: ${length})` : "Allocated";
  }
}

export const resourceClaimsKindBunch = declareNamespacedKind(ResourceClaim, {
  api: { checkPreferredVersion: true },
});
export const resourceClaimStoreInjectionToken = resourceClaimsKindBunch.storeInjectionToken;
