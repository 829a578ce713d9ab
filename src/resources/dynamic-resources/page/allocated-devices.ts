/*
 * Indexes resource claims by the devices allocated to them, so that a device's claim is found by
 * key.
 */
import { declareIndex } from "#kube/kinds/declare-index.ts";
import {
  type AllocatedDevice,
  type ResourceClaim,
  resourceClaimStoreInjectionToken,
} from "#kube/kinds/dynamic-resources/resource-claim.ts";

export const deviceKey = ({
  driver,
  pool,
  device,
}: Pick<AllocatedDevice, "driver" | "pool" | "device">): string => `${driver}/${pool}/${device}`;

/** Which claim has each device, by its key. */
export const allocatedDevices = declareIndex({
  id: "allocated-devices",
  names: [],
  stores: [resourceClaimStoreInjectionToken],
  // A claim appears once for each of its devices. Should two claims hold the same key, the later
  // one in the store wins.
  find: ([claims]): ReadonlyMap<string, ResourceClaim> =>
    new Map(
      claims.items.flatMap((claim) =>
        claim.getAllocatedDeviceResults().map((device) => [deviceKey(device), claim] as const),
      ),
    ),
});
