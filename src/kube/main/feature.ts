/*
 * Gathers the features that deal with clusters in the main process, from kubeconfigs and
 * connections to kubectl and manifests, under a single feature. It adds no injectables of its own,
 * so its whole effect lies in its dependencies.
 */
import { getFeature } from "#core/container/features/feature.ts";
import {
  kubernetesClusterContextFeature,
  kubernetesResourceFeature,
} from "#kube/clusters/entities/feature.ts";
import {
  entitySourceAutoDiscoveredFeature,
  entitySourceKubernetesResourceFeature,
} from "#kube/clusters/entities/main/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { clusterSourceFeatureForMain } from "#kube/clusters/records/main/feature.ts";
import {
  clusterManagerMainFeature,
  entityStatusSourceKubernetesClusterContextsFeature,
} from "#kube/connection/main/feature.ts";
import { entityAggregatorMainFeature } from "#kube/entities/main/feature.ts";
import { kubeKindsFeature } from "#kube/kinds/feature.ts";
import {
  clusterKubeconfigFilesFeature,
  entitySourceLocalKubernetesClusterContextsFeature,
} from "#kube/kubeconfigs/main/feature.ts";
import { clusterKubectlFeature } from "#kube/kubectl/feature.ts";
import { kubectlMainFeature } from "#kube/kubectl/main/feature.ts";
import { resourceStackFeature } from "#kube/manifests/feature.ts";
import { kubeResourceFeature } from "#kube/resource-sources/feature.ts";

/** Clusters and all that speaks with them, in the main process. */
export const kubeFeatureForMain = getFeature({
  id: "kube-for-main",
  // This stays empty because each dependency registers its own injectables; a further feature for
  // clusters belongs in the list below. Some features are reached in more than one way:
  // clusterKubectlFeature is listed here and is also a dependency of resourceStackFeature, which
  // needs it when it is registered alone, as in its cluster test.
  register: () => {},
  dependencies: [
    clusterManagerMainFeature,
    entityStatusSourceKubernetesClusterContextsFeature,
    clusterCommonFeature,
    entityAggregatorMainFeature,
    entitySourceAutoDiscoveredFeature,
    entitySourceKubernetesResourceFeature,
    kubernetesClusterContextFeature,
    kubernetesResourceFeature,
    clusterSourceFeatureForMain,
    entitySourceLocalKubernetesClusterContextsFeature,
    clusterKubeconfigFilesFeature,
    clusterKubectlFeature,
    kubectlMainFeature,
    kubeKindsFeature,
    kubeResourceFeature,
    resourceStackFeature,
  ],
});
