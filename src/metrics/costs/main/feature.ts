/*
 * Builds the feature that registers the source of the cost page in the container, and names the
 * cluster and Kubernetes resource features that it depends on.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { entitySourceKubernetesResourceFeature } from "#kube/clusters/entities/main/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { costMonitoringSource } from "./navigator-entry.ts";

/** Puts the page of its costs into every cluster. */
export const costMonitoringNavigatorSourceFeature = getFeature({
  id: "cost-monitoring-source",
  register: (di) => di.register(costMonitoringSource),
  dependencies: [clusterCommonFeature, entitySourceKubernetesResourceFeature],
});
