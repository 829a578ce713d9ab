/*
 * Assembles the Flux dashboard by handing its path, resources, health banner, summary cards and
 * two panels to the shared `getDashboard`. That returns both the component and the sections, so
 * the two come from one definition. The cards are keyed by id, and the panels are the components
 * defined next door.
 */
import { fluxDashboardPath, fluxResources } from "#dashboards/gitops/contracts.ts";
import { type DashboardSection, getDashboard } from "../sections.tsx";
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

/** Whether all runs that was merged, and if not, what holds it up. */
export const { Dashboard: FluxDashboard, sections: fluxDashboardSections } = getDashboard({
  id: "flux",
  path: fluxDashboardPath,
  resources: fluxResources,
  name: "objects of Flux",
  HealthBanner: FluxHealthBanner,
  cards: {
    kustomizations: KustomizationsCard,
    "helm-releases": HelmReleasesCard,
    sources: SourcesCard,
    "image-automation": ImageAutomationCard,
  },
  NeedsAttention: FluxNeedsAttention,
  RecentActivity: FluxRecentActivity,
});
