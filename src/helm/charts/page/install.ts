/*
 * Opens the install tab for the chosen version of a chart and then closes its details. The choice
 * is shared by repository and name, while the dock belongs to the cluster and the details to the
 * tab, so all four make up the key.
 */
import { getInjectable, getKeyedSingletonLifecycleForObject } from "#core/container/injectable.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { clusterScopedDockIdInjectionToken } from "#workspace/dock/contracts.ts";
import {
  hideHelmChartDetailsPanelInjectionToken,
  showInstallChartTabInjectionToken,
} from "../contracts.ts";
import { type BasicHelmChart, helmChartVersionChoiceInjectable } from "./chart-versions.ts";

type ChartInTab = ClusterTab & BasicHelmChart;

export const clusterTabHelmChartLifecycle = getKeyedSingletonLifecycleForObject<ChartInTab>()(
  "repo",
  "name",
  "clusterId",
  "tabId",
)();

/** Lets the user install the version that the details of a chart show. */
export const installSelectedHelmChartVersionInjectable = getInjectable({
  id: "install-selected-helm-chart-version",
  lifecycle: clusterTabHelmChartLifecycle,
  instantiate: async (di, { repo, name, clusterId, tabId }: ChartInTab) => {
    const choice = di.inject(helmChartVersionChoiceInjectable, { repo, name });
    const dockId = await di.inject(clusterScopedDockIdInjectionToken, clusterId);
    const showInstallTab = di.inject(showInstallChartTabInjectionToken, dockId);
    const hideDetails = di.inject(hideHelmChartDetailsPanelInjectionToken, tabId);

    // The choice is read on the click and not on creation, so a version chosen later is the one
    // installed. Before the versions have arrived there is none, and the click does nothing.
    return async () => {
      const chart = choice.value.get();

      if (chart) {
        // The details are hidden only after the tab has opened; if opening fails, they stay.
        await showInstallTab({ name, repo, version: chart.getVersion(), clusterId });
        await hideDetails();
      }
    };
  },
});
