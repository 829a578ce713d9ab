/*
 * Puts the Argo dashboard together from its banner, cards, attention panel and recent activity.
 * `getDashboard` gets all of them in one description and returns both the page and its sections,
 * which are exported under names of their own. The resources of Argo CD and Argo Rollouts are
 * joined into one list for it.
 */
import {
  argoCdResources,
  argoDashboardPath,
  argoRolloutsResources,
} from "#dashboards/gitops/contracts.ts";
import { type DashboardSection, getDashboard } from "../sections.tsx";
import { ArgoRecentActivity } from "./activity.tsx";
import { ArgoNeedsAttention } from "./attention.tsx";
import { ArgoHealthBanner } from "./health.tsx";
import { ApplicationSetsCard, ApplicationsCard, RolloutsCard } from "./summary.tsx";

export type ArgoDashboardSection = DashboardSection;

/** The page about all that Argo CD and Argo Rollouts have deployed, and what holds it up. */
export const { Dashboard: ArgoDashboard, sections: argoDashboardSections } = getDashboard({
  id: "argo",
  path: argoDashboardPath,
  resources: [...argoCdResources, ...argoRolloutsResources],
  name: "objects of Argo",
  HealthBanner: ArgoHealthBanner,
  cards: {
    applications: ApplicationsCard,
    "application-sets": ApplicationSetsCard,
    rollouts: RolloutsCard,
  },
  NeedsAttention: ArgoNeedsAttention,
  RecentActivity: ArgoRecentActivity,
});
