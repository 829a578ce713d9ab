/*
 * Gathers the features by which a window works with clusters into one, so that depending on this
 * one brings them all. They range from connecting and the catalog entities to kubeconfigs, kinds,
 * namespaces, resource sources and the renewing of watches. Some are also dependencies of others
 * here: `selectingNamespacesFeature`, for instance, itself asks for `clusterCommonFeature` and
 * `kubeKindsFeature`. Naming them here as well keeps them in the window even if that other feature
 * stops needing them.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { clusterAppearanceFeature } from "#kube/clusters/appearance/page/feature.ts";
import {
  clusterManagerRendererFeature,
  clusterStateFeature,
} from "#kube/clusters/connecting/page/feature.ts";
import {
  autoDiscoveredFeature,
  kubernetesClusterContextFeature,
  kubernetesResourceFeature,
} from "#kube/clusters/entities/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { clusterSourceFeatureForRenderer } from "#kube/clusters/records/page/feature.ts";
import {
  entityAggregatorRendererFeature,
  firstVisitToEntitiesFeature,
} from "#kube/entities/page/feature.ts";
import { internalProxyRendererFeature } from "#kube/internal-proxy/page/feature.ts";
import { kubeKindsFeature } from "#kube/kinds/feature.ts";
import { deletingClusterRendererFeature } from "#kube/kubeconfigs/deleting/page/feature.ts";
import {
  clusterKubeconfigFeature,
  localKubernetesClusterContextsFeature,
} from "#kube/kubeconfigs/feature.ts";
import { clusterKubectlFeature } from "#kube/kubectl/feature.ts";
import { resourceStackFeature } from "#kube/manifests/feature.ts";
import { selectingNamespacesFeature } from "#kube/namespaces/feature.ts";
import { kubeResourceFeature } from "#kube/resource-sources/feature.ts";
import { reestablishWatchesRendererFeature } from "#kube/stores/page/feature.ts";

/** Clusters and all that speaks with them, in every window. */
export const kubeFeatureForPage = getFeature({
  id: "kube-for-page",
  // Empty because this feature has no injectables of its own. What a window is to gain goes into
  // the list of dependencies, and its registration stays with the feature that owns it.
  register: () => {},
  dependencies: [
    clusterManagerRendererFeature,
    clusterStateFeature,
    internalProxyRendererFeature,
    clusterCommonFeature,
    clusterAppearanceFeature,
    deletingClusterRendererFeature,
    entityAggregatorRendererFeature,
    firstVisitToEntitiesFeature,
    autoDiscoveredFeature,
    kubernetesClusterContextFeature,
    kubernetesResourceFeature,
    clusterSourceFeatureForRenderer,
    localKubernetesClusterContextsFeature,
    clusterKubeconfigFeature,
    clusterKubectlFeature,
    selectingNamespacesFeature,
    kubeKindsFeature,
    kubeResourceFeature,
    resourceStackFeature,
    reestablishWatchesRendererFeature,
  ],
});
