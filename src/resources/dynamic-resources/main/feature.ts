import { getFeature } from "#core/container/features/feature.ts";
import { entitySourceKubernetesResourceFeature } from "#kube/clusters/entities/main/feature.ts";
import { DeviceClass } from "#kube/kinds/dynamic-resources/device-class.ts";
import { ResourceClaim } from "#kube/kinds/dynamic-resources/resource-claim.ts";
import { ResourceClaimTemplate } from "#kube/kinds/dynamic-resources/resource-claim-template.ts";
import { ResourceSlice } from "#kube/kinds/dynamic-resources/resource-slice.ts";
import { getNavigatorGroupBunch } from "#resources/registering/main/navigator-group.ts";

export const draGroupId = "device-resources";

/** Shows in the navigator what gives pods devices, in the clusters that have it. */
export const draNavigatorSourceFeature = getFeature({
  id: "dra-source",
  register: (di) =>
    di.register(
      getNavigatorGroupBunch({
        groupId: draGroupId,
        name: "Device Resources",
        kinds: [ResourceClaim, ResourceClaimTemplate, DeviceClass, ResourceSlice],
      }),
    ),
  dependencies: [entitySourceKubernetesResourceFeature],
});
