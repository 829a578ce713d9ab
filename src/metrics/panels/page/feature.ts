/*
 * Bundles the modules that hold the panels, the metrics of the cluster and the view state into one
 * feature for the container. The modules are registered together, and the features that they take
 * their tokens and components from are named as dependencies.
 */
import { clusterSettingsFeature } from "#catalog/clusters/settings/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { computedIntervalFeature } from "#core/timers/feature.ts";
import { clusterStateFeature } from "#kube/clusters/connecting/page/feature.ts";
import { metricsProviderRendererFeature } from "#metrics/sources/page/feature.ts";
import { kubeObjectDetailsPanelFeature } from "#resources/details/page/feature.ts";
import { themeRendererFeature } from "#settings/themes/page/feature.ts";
import { chartFeature } from "#ui/components/charts/feature.ts";
import { selectFeature } from "#ui/components/select/feature.ts";
import { toolbarFeature } from "#ui/components/toolbar/feature.ts";
import * as otherPanels from "./other-panels.ts";
import * as clusterMetrics from "./overview/cluster-metrics.ts";
import * as usageOfCluster from "./overview/usage-of-cluster.tsx";
import * as usageSummary from "./overview/usage-summary.ts";
import * as podMetrics from "./pod-metrics.ts";
import * as viewState from "./view-state.ts";
import * as workloadPanels from "./workload-panels.ts";

/** Charts of what objects take, in their details. */
export const metricsPanelsFeature = getFeature({
  id: "metrics-2-0",
  // Each module is imported as a namespace and handed over whole, so its exports are what can be
  // registered. A new module with injectables has to be added to this list, or injecting from it
  // finds nothing registered.
  register: (di) =>
    registerInjectablesFromModules(di, [
      clusterMetrics,
      otherPanels,
      podMetrics,
      usageOfCluster,
      usageSummary,
      viewState,
      workloadPanels,
    ]),
  dependencies: [
    clusterStateFeature,
    clusterSettingsFeature,
    chartFeature,
    computedIntervalFeature,
    kubeObjectDetailsPanelFeature,
    metricsProviderRendererFeature,
    selectFeature,
    themeRendererFeature,
    toolbarFeature,
  ],
});
