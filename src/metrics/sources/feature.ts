/*
 * Ties together the features that metrics channels rest on. It registers nothing itself, and the
 * features for main and for windows both depend on it and bring the injectables.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { internalProxyFeature } from "#kube/internal-proxy/feature.ts";
import { kubeKindsFeature } from "#kube/kinds/feature.ts";

/** The channels on which main and windows speak of metrics. */
export const metricsProviderFeature = getFeature({
  id: "metrics-provider",
  register: () => {},
  dependencies: [applicationFeature, kubeKindsFeature, clusterCommonFeature, internalProxyFeature],
});
