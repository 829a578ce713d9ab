/*
 * Splits the overview into two features: one brings the page and its workloads, the other adds the
 * issues. They meet through the injection token for parts of the overview, not through imports of
 * each other.
 */
import { clusterSettingsFeature } from "#catalog/clusters/settings/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { kubeKindsFeature } from "#kube/kinds/feature.ts";
import { kubeObjectListLayoutFeature } from "#resources/lists/page/feature.ts";
import * as clusterIssues from "./cluster-issues.tsx";
import * as overviewPage from "./overview-page.tsx";
import * as workloadsOverview from "./workloads-overview.tsx";

/** The overview of a cluster: its workloads, and what there is to worry about. */
export const clusterOverviewFeature = getFeature({
  id: "cluster-overview",
  register: (di) => registerInjectablesFromModules(di, [overviewPage, workloadsOverview]),
  dependencies: [kubeObjectListLayoutFeature],
});

/**
 * The overview isn't among the dependencies: without it, the part is registered, but that page
 * isn't there to show it.
 */
export const clusterIssuesFeature = getFeature({
  id: "cluster-issues",
  register: (di) => registerInjectablesFromModules(di, [clusterIssues]),
  dependencies: [clusterSettingsFeature, kubeKindsFeature, kubeObjectListLayoutFeature],
});
