/*
 * Gathers the features behind the cluster pages under a single id, so that depending on this one
 * brings in the lists, details, menu items, dialogs and palette entries together. A new feature
 * joins by being imported and added to the dependencies. Some of them are reached by more than one
 * way: the tab history feature itself depends on the feature of the Kubernetes resource tabs,
 * which is listed here too. Taking an entry out of this list therefore does not by itself take the
 * feature out of the page. The entries for editing and deleting must keep their relative order,
 * because the menus follow it.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { admissionPoliciesResourceFeature } from "#resources/admission-policies/page/feature.ts";
import { createDialogsFeature } from "#resources/create-dialogs/page/feature.ts";
import { declaredTablesFeature } from "#resources/declared-tables/page/feature.ts";
import { draResourceFeature } from "#resources/dynamic-resources/page/feature.ts";
import { gatewayApiResourceFeature } from "#resources/gateway-api/page/feature.ts";
import {
  customResourcesFeature,
  deploymentListInsightsFeature,
  itemListConsumersFeature,
  itemListExportConsumersFeature,
  itemListItemCountConsumersFeature,
  itemListSearchConsumersFeature,
  kindMenuItemsFeature,
  kubeEventStatusesFeature,
  kubeObjectDetailsPanelSpecificsFeature,
  kubeSubscriptionErrorsConsumersFeature,
  namespaceFilteringConsumersFeature,
  podListFilteringFeature,
} from "#resources/kinds/page/feature.ts";
import {
  kubeObjectDeleteMenuItemFeature,
  kubeObjectEditMenuItemFeature,
  kubeObjectShowDetailsMenuItemFeature,
  objectActionsInPaletteFeature,
} from "#resources/object-menu/page/feature.ts";
import { clusterIssuesFeature, clusterOverviewFeature } from "#resources/overview/page/feature.ts";
import { openingTabsInWindowsFeature } from "#resources/page-windows/page/feature.ts";
import { kubeObjectTabDetailsHistoryFeature } from "#resources/tab-history/page/feature.ts";
import { kubeResourceNavigationFeature } from "#resources/tabs/navigation/page/feature.ts";
import {
  clusterPagesInPaletteFeature,
  kubernetesResourcesFeature,
} from "#resources/tabs/page/feature.ts";

/** Lists and details of Kubernetes objects, in every window. */
export const resourcesFeatureForPage = getFeature({
  id: "resources-for-page",
  // Nothing is registered directly, as the injectables come from the dependencies alone. An
  // injectable added for these pages belongs in the feature of its own package, not in this
  // function.
  register: () => {},
  dependencies: [
    clusterIssuesFeature,
    clusterOverviewFeature,
    clusterPagesInPaletteFeature,
    createDialogsFeature,
    customResourcesFeature,
    declaredTablesFeature,
    deploymentListInsightsFeature,
    admissionPoliciesResourceFeature,
    draResourceFeature,
    gatewayApiResourceFeature,
    itemListConsumersFeature,
    itemListExportConsumersFeature,
    itemListItemCountConsumersFeature,
    itemListSearchConsumersFeature,
    kubeSubscriptionErrorsConsumersFeature,
    namespaceFilteringConsumersFeature,
    podListFilteringFeature,
    kindMenuItemsFeature,
    kubeEventStatusesFeature,
    kubeObjectDetailsPanelSpecificsFeature,
    kubeObjectShowDetailsMenuItemFeature,
    // In the order that they stand in, at the end of each menu.
    kubeObjectEditMenuItemFeature,
    kubeObjectDeleteMenuItemFeature,
    kubeObjectTabDetailsHistoryFeature,
    kubeResourceNavigationFeature,
    kubernetesResourcesFeature,
    objectActionsInPaletteFeature,
    openingTabsInWindowsFeature,
  ],
});
