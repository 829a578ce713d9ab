/*
 * Bundles the four kinds of dynamic resource allocation into one feature, so that they are
 * registered together. The features it depends on provide what the APIs and stores of these kinds
 * inject. A further kind of this group has to be added to the `register` call to become available
 * with it.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { internalProxyFeature } from "#kube/internal-proxy/feature.ts";
import { kubeResourceFeature } from "#kube/resource-sources/feature.ts";
import { kubeObjectStoreFeature } from "#kube/stores/feature.ts";
import { deviceClassesKindBunch } from "./device-class.ts";
import { resourceClaimsKindBunch } from "./resource-claim.ts";
import { resourceClaimTemplatesKindBunch } from "./resource-claim-template.ts";
import { resourceSlicesKindBunch } from "./resource-slice.ts";

/** The kinds by which pods get devices, such as GPUs. */
export const draKubeObjectsFeature = getFeature({
  id: "dra-kube-objects",
  register: (di) =>
    di.register(
      deviceClassesKindBunch,
      resourceClaimTemplatesKindBunch,
      resourceClaimsKindBunch,
      resourceSlicesKindBunch,
    ),
  dependencies: [kubeResourceFeature, internalProxyFeature, kubeObjectStoreFeature],
});
