import type { DeviceClass } from "#kube/kinds/dynamic-resources/device-class.ts";
import type { ResourceClaim } from "#kube/kinds/dynamic-resources/resource-claim.ts";
import type { ResourceClaimTemplate } from "#kube/kinds/dynamic-resources/resource-claim-template.ts";
import type { ResourceSlice } from "#kube/kinds/dynamic-resources/resource-slice.ts";
import { getTableKind } from "#ui/components/table/contracts.ts";

// The lists of what gives pods devices, for those who add columns and toolbar items to them

export const deviceClassesTableKind = getTableKind<DeviceClass>()("device-classes");
export const resourceClaimTemplatesTableKind = getTableKind<ResourceClaimTemplate>()(
  "resource-claim-templates",
);
export const resourceClaimsTableKind = getTableKind<ResourceClaim>()("resource-claims");
export const resourceSlicesTableKind = getTableKind<ResourceSlice>()("resource-slices");
