import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken } from "#core/container/injection-token.ts";
import { fluxDashboardPath, fluxResources } from "#dashboards/gitops/contracts.ts";
import { OnlyIfServed } from "#resources/lists/page/only-if-served.tsx";
import {
  type KubernetesResourcePageProps,
  kubernetesResourceComponentInjectionToken,
} from "#resources/tabs/contracts.ts";
import { type DashboardSection, SectionedDashboard } from "../sections.tsx";
import { FluxRecentActivity } from "./activity.tsx";
import { FluxNeedsAttention } from "./attention.tsx";
import { FluxHealthBanner } from "./health.tsx";
import {
  HelmReleasesCard,
  ImageAutomationCard,
  KustomizationsCard,
  SourcesCard,
} from "./summary.tsx";

export type FluxDashboardSection = DashboardSection;

export const fluxDashboardSectionInjectionToken = getInjectionToken<FluxDashboardSection>({
  id: "flux-dashboard-section",
});

/** Whether all runs that was merged, and if not, what holds it up. */
export const FluxDashboard = getInjectableComponent<KubernetesResourcePageProps>({
  id: "flux-dashboard",
  Component: (props) => (
    <OnlyIfServed clusterId={props.clusterId} resources={fluxResources} name="objects of Flux">
      <SectionedDashboard {...props} sections={fluxDashboardSectionInjectionToken} />
    </OnlyIfServed>
  ),
});

export const fluxDashboardPage = getInjectable({
  id: "flux-dashboard-page",
  injectionToken: kubernetesResourceComponentInjectionToken.for(fluxDashboardPath),
  instantiate: () => FluxDashboard,
});

const getSection = (section: FluxDashboardSection) =>
  getInjectable({
    id: section.id,
    injectionToken: fluxDashboardSectionInjectionToken,
    instantiate: () => section,
  });

const cards = [KustomizationsCard, HelmReleasesCard, SourcesCard, ImageAutomationCard];

export const fluxDashboardSections = getInjectableBunch([
  getSection({
    id: "flux-health",
    orderNumber: 10,
    group: "status",
    Component: FluxHealthBanner,
  }),
  ...cards.map((Component, index) =>
    getSection({
      id: `flux-summary-${index + 1}`,
      orderNumber: 20 + index,
      group: "top",
      Component,
    }),
  ),
  getSection({
    id: "flux-needs-attention-section",
    orderNumber: 30,
    group: "bottom",
    sizing: "hug",
    Component: FluxNeedsAttention,
  }),
  getSection({
    id: "flux-recent-activity-section",
    orderNumber: 40,
    group: "bottom",
    minHeight: 260,
    Component: FluxRecentActivity,
  }),
]);
