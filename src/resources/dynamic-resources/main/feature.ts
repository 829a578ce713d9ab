/*
 * Registers a navigator group for the kinds that describe devices for pods. One list of kinds
 * supplies both the entries of the group and the API resources it is shown for, so the two can't
 * drift apart.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { toResourcePath } from "#kube/api/paths.ts";
import { entitySourceKubernetesResourceFeature } from "#kube/clusters/entities/main/feature.ts";
import { DeviceClass } from "#kube/kinds/dynamic-resources/device-class.ts";
import { ResourceClaim } from "#kube/kinds/dynamic-resources/resource-claim.ts";
import { ResourceClaimTemplate } from "#kube/kinds/dynamic-resources/resource-claim-template.ts";
import { ResourceSlice } from "#kube/kinds/dynamic-resources/resource-slice.ts";
import { getNavigatorGroupBunch } from "#resources/registering/main/navigator-group.ts";

export const draGroupId = "device-resources";

/**
 * A kind added here also widens the API resources below. One whose apiBase gives no path adds
 * nothing there, yet stays an entry of the group.
 */
const kinds = [ResourceClaim, ResourceClaimTemplate, DeviceClass, ResourceSlice];

/** Clusters that serve one of them have the group. */
export const draApiResources = kinds.flatMap(({ apiBase }) => toResourcePath(apiBase) ?? []);

/** Shows in the navigator what gives pods devices, in the clusters that have it. */
export const draNavigatorSourceFeature = getFeature({
  id: "dra-source",
  register: (di) =>
    di.register(
      getNavigatorGroupBunch({
        groupId: draGroupId,
        name: "Device Resources",
        shownFor: draApiResources,
        kinds,
      }),
    ),
  dependencies: [entitySourceKubernetesResourceFeature],
});
