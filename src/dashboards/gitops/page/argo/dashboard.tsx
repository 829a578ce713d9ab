import { getInjectionToken } from "#core/container/injection-token.ts";
import {
  argoCdResources,
  argoDashboardPath,
  argoRolloutsResources,
} from "#dashboards/gitops/contracts.ts";
import { type DashboardSection, getDashboard, getDashboardSectionsBunch } from "../sections.tsx";
import { ArgoRecentActivity } from "./activity.tsx";
import { ArgoNeedsAttention } from "./attention.tsx";
import { ArgoHealthBanner } from "./health.tsx";
import { ApplicationSetsCard, ApplicationsCard, RolloutsCard } from "./summary.tsx";

export type ArgoDashboardSection = DashboardSection;

const argoDashboardSectionInjectionToken = getInjectionToken<ArgoDashboardSection>({
  id: "argo-dashboard-section",
});

/** The page about all that Argo CD and Argo Rollouts have deployed, and what holds it up. */
export const ArgoDashboard = getDashboard({
  id: "argo-dashboard",
  path: argoDashboardPath,
  resources: [...argoCdResources, ...argoRolloutsResources],
  name: "objects of Argo",
  sections: argoDashboardSectionInjectionToken,
});

export const argoDashboardSections = getDashboardSectionsBunch(argoDashboardSectionInjectionToken, [
  { id: "argo-health-section", group: "status", Component: ArgoHealthBanner },
  { id: "argo-applications-section", group: "top", Component: ApplicationsCard },
  { id: "argo-application-sets-section", group: "top", Component: ApplicationSetsCard },
  { id: "argo-rollouts-section", group: "top", Component: RolloutsCard },
  {
    id: "argo-needs-attention-section",
    group: "bottom",
    sizing: "hug",
    Component: ArgoNeedsAttention,
  },
  {
    id: "argo-recent-activity-section",
    group: "bottom",
    minHeight: 260,
    Component: ArgoRecentActivity,
  },
]);
