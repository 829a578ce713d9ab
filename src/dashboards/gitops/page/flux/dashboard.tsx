import { getInjectionToken } from "#core/container/injection-token.ts";
import { fluxDashboardPath, fluxResources } from "#dashboards/gitops/contracts.ts";
import { type DashboardSection, getDashboard, getDashboardSectionsBunch } from "../sections.tsx";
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

const fluxDashboardSectionInjectionToken = getInjectionToken<FluxDashboardSection>({
  id: "flux-dashboard-section",
});

/** Whether all runs that was merged, and if not, what holds it up. */
export const FluxDashboard = getDashboard({
  id: "flux-dashboard",
  path: fluxDashboardPath,
  resources: fluxResources,
  name: "objects of Flux",
  sections: fluxDashboardSectionInjectionToken,
});

export const fluxDashboardSections = getDashboardSectionsBunch(fluxDashboardSectionInjectionToken, [
  { id: "flux-health-section", group: "status", Component: FluxHealthBanner },
  { id: "flux-kustomizations-section", group: "top", Component: KustomizationsCard },
  { id: "flux-helm-releases-section", group: "top", Component: HelmReleasesCard },
  { id: "flux-sources-section", group: "top", Component: SourcesCard },
  { id: "flux-image-automation-section", group: "top", Component: ImageAutomationCard },
  {
    id: "flux-needs-attention-section",
    group: "bottom",
    sizing: "hug",
    Component: FluxNeedsAttention,
  },
  {
    id: "flux-recent-activity-section",
    group: "bottom",
    minHeight: 260,
    Component: FluxRecentActivity,
  },
]);
