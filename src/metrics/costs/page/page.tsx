/*
 * Shows the cost page of a cluster and registers it together with its navigation entry. The state
 * of the cost source decides what appears: the dashboard, a hint that nothing was found, an error,
 * a note that costs are off, or a spinner. Checking again invalidates the cost source, on which
 * the figures depend, so a newly found provider leads to new figures without further steps.
 */
import { observer } from "mobx-react";
import { showClusterSettingsTabInjectionToken } from "#catalog/clusters/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { useInjectDeferAwait } from "#core/container/components/use-sync-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { ClusterPage } from "#resources/lists/page/cluster-page.tsx";
import {
  getClusterPageNavigationBunch,
  type KubernetesResourcePageProps,
  kubernetesResourceComponentInjectionToken,
} from "#resources/tabs/contracts.ts";
import { PlainButton } from "#ui/components/buttons/action-buttons.tsx";
import { InfoPanel } from "#ui/components/indicators/notice.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { costDashboardNavigationTargetKind, costMonitoringPath } from "../contracts.ts";
import { costSourceInjectable } from "./cost-source.ts";
import { CostDashboard } from "./dashboard.tsx";
import { CostMonitoringEmptyState } from "./empty-state.tsx";
import { costFiguresInjectable } from "./figures.ts";

const Content = observer(({ clusterId, tabId }: KubernetesResourcePageProps) => {
  const { value, invalidate } = useInject(costSourceInjectable, clusterId);
  // The hooks all run before the switch, since React needs them in the same order on each render.
  // The figures may still be undefined or a failure when a source is detected, and the dashboard
  // receives them as they are.
  const figures = useInject(costFiguresInjectable, clusterId).value.get();
  const showSettings = useInjectDeferAwait(showClusterSettingsTabInjectionToken, clusterId);
  // The block for choosing the cost source has "metrics" as its parent, so this section is where
  // the user can turn costs on again.
  const openSettings = () => showSettings({ sectionId: "metrics" });
  const choice = value.get();

  switch (choice?.status) {
    case "detected":
      return (
        <CostDashboard clusterId={clusterId} tabId={tabId} backend={choice} figures={figures} />
      );
    case "not-detected":
      return (
        <CostMonitoringEmptyState onOpenMetricsSettings={openSettings} onCheckAgain={invalidate} />
      );
    case "failed":
      return (
        <InfoPanel>
          {choice.errorMessage}
          <PlainButton $onClick={invalidate}>Try again</PlainButton>
        </InfoPanel>
      );
    case "off":
      return (
        <InfoPanel>
          Costs are turned off for this cluster.
          <PlainButton $onClick={openSettings}>Open settings</PlainButton>
        </InfoPanel>
      );
    // Covers the time before the first choice is known, when there is no status yet.
    default:
      return (
        <InfoPanel>
          <Spinner $size="xl" />
        </InfoPanel>
      );
  }
});

/**
 * The component and the navigation entry below are both bound to costMonitoringPath. They have to
 * keep the same path, or the entry would lead elsewhere.
 */
export const costMonitoringPage = getInjectable({
  id: "cost-monitoring-page",
  injectionToken: kubernetesResourceComponentInjectionToken.for(costMonitoringPath),
  instantiate: () => (props: KubernetesResourcePageProps) => (
    <ClusterPage {...props}>
      <Content {...props} />
    </ClusterPage>
  ),
});

export const costDashboardNavigation = getClusterPageNavigationBunch({
  kind: costDashboardNavigationTargetKind,
  resource: costMonitoringPath,
  title: "Cost Monitoring",
});
