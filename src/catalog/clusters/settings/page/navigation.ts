/*
 * Makes the settings of a cluster a target of navigation, by handing its cluster id and section to
 * the function that shows the tab.
 */
import {
  clusterSettingsNavigationTargetKind,
  showClusterSettingsTabInjectionToken,
} from "#catalog/clusters/contracts.ts";
import { getNavigationTargetInjectableBunch } from "#workspace/navigation/contracts.ts";

export const clusterSettingsNavigation = getNavigationTargetInjectableBunch({
  kind: clusterSettingsNavigationTargetKind,
  navigate: {
    consumptions: [showClusterSettingsTabInjectionToken],
    instantiate:
      (di) =>
      () =>
      async ({ clusterId, sectionId }) => {
        // The first await gets the function for this cluster, the second waits until its tab is
        // shown. Without a sectionId, the tab keeps the section it showed last.
        const showTab = await di.inject(showClusterSettingsTabInjectionToken)(clusterId);
        await showTab(sectionId === undefined ? {} : { sectionId });
      },
  },
  describe: () => "Cluster Settings",
});
