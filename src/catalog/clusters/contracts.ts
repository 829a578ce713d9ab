import type { IComputedValue } from "mobx";
import type { ComponentType } from "react";
import { getNavigatorItemKind, type NavigatorItem } from "#catalog/navigator-items/contracts.ts";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Result } from "#core/utilities/results/result.ts";
import { getDropDownMenuKind } from "#ui/components/drop-down-menu/contracts.ts";
import {
  getNavigationTargetKind,
  navigateToInjectionToken,
} from "#workspace/navigation/contracts.ts";

// The rows of clusters in the navigator, and of what holds them

export const kubernetesClustersNavigatorItemKind = getNavigatorItemKind<NavigatorItem, []>()(
  "kubernetes-clusters",
);

export const clusterSourceNavigatorItemKind = getNavigatorItemKind<
  NavigatorItem,
  [sourceId: string]
>()("cluster-source");

export const localKubeconfigsNavigatorItemKind = getNavigatorItemKind<NavigatorItem, []>()(
  "local-kubeconfigs",
);

export const clusterNavigatorItemKind = getNavigatorItemKind<NavigatorItem, [clusterId: string]>()(
  "cluster",
);

export const clusterGroupNavigatorItemKind = getNavigatorItemKind<
  NavigatorItem,
  [clusterId: string, groupId: string]
>()("cluster-group");

export const clusterCustomResourceGroupNavigatorItemKind = getNavigatorItemKind<
  NavigatorItem,
  [clusterId: string, apiGroup: string]
>()("cluster-custom-resource-group");

export const clusterPageNavigatorItemKind = getNavigatorItemKind<
  NavigatorItem,
  [clusterId: string, path: string]
>()("cluster-page");

// Places. `di.inject(navigateToClusterSettingsInjectionToken)()({ clusterId, sectionId: "terminal" })`

export const clusterOverviewNavigationTargetKind = getNavigationTargetKind<{
  readonly clusterId: string;
}>()("cluster-overview");

export const navigateToClusterOverviewInjectionToken = navigateToInjectionToken.for(
  clusterOverviewNavigationTargetKind,
);

export const clusterSettingsNavigationTargetKind = getNavigationTargetKind<{
  readonly clusterId: string;
  readonly sectionId?: string;
}>()("cluster-settings");

export const navigateToClusterSettingsInjectionToken = navigateToInjectionToken.for(
  clusterSettingsNavigationTargetKind,
);

// The settings of a cluster: one page of sections, which hold blocks

export type ClusterSettingSection = {
  readonly id: string;
  readonly label: string;
  readonly orderNumber: number;
};

export const clusterSettingSectionInjectionToken = getInjectionToken2<() => ClusterSettingSection>({
  id: "cluster-setting-section",
  cardinality: "zero-or-many",
})();

export type ClusterSettingsBlock = {
  readonly id: string;
  /** The id of its section. */
  readonly parentId: string;
  readonly orderNumber: number;
  readonly Component: ComponentType<{ readonly clusterId: string }>;
};

export const clusterSettingsBlockInjectionToken = getInjectionToken2<() => ClusterSettingsBlock>({
  id: "cluster-settings-block",
  cardinality: "zero-or-many",
})();

export const showClusterSettingsTabInjectionToken = getInjectionToken2<
  (clusterId: string) => Promise<(options?: { readonly sectionId?: string }) => Promise<void>>
>({ id: "show-cluster-settings-tab", cardinality: "one" })();

// What the metrics of a cluster can come from, for its settings. Whoever measures tells it.

export type PrometheusProvider = {
  readonly kind: string;
  readonly name: string;
  /** Whether the user can say where it is. */
  readonly isConfigurable: boolean;
};

export const prometheusMetricsProvidersInjectionToken = getInjectionToken2<
  (clusterId: string) => IComputedValue<readonly PrometheusProvider[]>
>({ id: "prometheus-metrics-providers", cardinality: "zero-or-one" })();

/** The Prometheus that was found: "monitoring/services/prometheus:9090". Nothing while it is looked for. */
export const prometheusDetailsInjectionToken = getInjectionToken2<
  (clusterId: string) => IComputedValue<Result<{ readonly prometheusPath: string }> | undefined>
>({ id: "prometheus-details", cardinality: "zero-or-one" })();

export const metricsSourcesOfClusterInjectionToken = getInjectionToken2<
  (clusterId: string) => Promise<readonly { readonly id: string; readonly label: string }[]>
>({ id: "metrics-sources-of-cluster", cardinality: "zero-or-one" })();

/** Asks the user whether to take a cluster out of its kubeconfig. */
export const openDeleteClusterDialogInjectionToken = getServiceInjectionToken<
  (clusterId: string) => Promise<void>
>("open-delete-cluster-dialog");

/**
 * Connects the cluster that a link leads into, unless it is connected. Anybody can write a link, and connecting may run
 * a login program, so the user is asked. Answers whether the link may be followed.
 */
export const connectClusterForLinkInjectionToken = getServiceInjectionToken<
  (clusterId: string) => Promise<boolean>
>("connect-cluster-for-link");

// What is open of a cluster: its tabs, with terminals and editors, and the windows of their own. Only the application
// window knows it all.

/** Closes it for good, and asks nobody about what isn't saved. */
export const closeTabsOfClusterInjectionToken =
  getServiceInjectionToken<(clusterId: string) => Promise<void>>("close-tabs-of-cluster");

/** Asks the user where he would lose something with it. */
export const mayCloseTabsOfClusterInjectionToken = getServiceInjectionToken<
  (clusterId: string) => Promise<boolean>
>("may-close-tabs-of-cluster");

/** What the user has typed there and would lose, by the names that he knows. */
export const getUnsavedTextsOfClusterInjectionToken = getServiceInjectionToken<
  (clusterId: string) => Promise<readonly string[]>
>("get-unsaved-texts-of-cluster");

// Adding clusters by kubeconfigs

/** Lets the user pick kubeconfigs to watch, or folders of them. */
export const openKubeconfigPathPickerInjectionToken = getServiceInjectionToken<
  (picks: "files" | "folders") => Promise<void>
>("open-kubeconfig-path-picker");

/** Lets the user paste a kubeconfig, and answers whether clusters were added. */
export const openAddKubeconfigDialogInjectionToken = getServiceInjectionToken<
  () => Promise<boolean>
>("open-add-kubeconfig-dialog");

export type OfCluster = { readonly clusterId: string };

/** Opens from the menu of a cluster, to change its icon. */
export const appearanceMenuKind = getDropDownMenuKind<OfCluster>()("cluster-appearance-menu");

/** The menu of the button that adds kubeconfigs. */
export const addKubeconfigsMenuKind = getDropDownMenuKind()("add-kubeconfigs-menu");
