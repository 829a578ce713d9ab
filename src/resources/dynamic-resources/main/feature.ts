import { getFeature } from "#core/container/features/feature.ts";
import { entitySourceKubernetesResourceFeature } from "#kube/clusters/entities/main/feature.ts";
import { getNavigatorGroupBunch } from "#resources/registering/main/navigator-group.ts";

const group = "/apis/resource.k8s.io";

/** Shows in the navigator what gives pods devices, in the clusters that have it. */
export const draNavigatorSourceFeature = getFeature({
  id: "dra-source",
  register: (di) =>
    di.register(
      getNavigatorGroupBunch({
        groupId: "device-resources",
        name: "Device Resources",
        pages: {
          "resource-claims": `${group}/resourceclaims`,
          "resource-claim-templates": `${group}/resourceclaimtemplates`,
          "device-classes": `${group}/deviceclasses`,
          "resource-slices": `${group}/resourceslices`,
        },
      }),
    ),
  dependencies: [entitySourceKubernetesResourceFeature],
});
