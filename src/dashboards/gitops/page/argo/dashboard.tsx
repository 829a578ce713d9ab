import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken } from "#core/container/injection-token.ts";
import {
  argoCdResources,
  argoDashboardPath,
  argoRolloutsResources,
} from "#dashboards/gitops/contracts.ts";
import { OnlyIfServed } from "#resources/lists/page/only-if-served.tsx";
import {
  type KubernetesResourcePageProps,
  kubernetesResourceComponentInjectionToken,
} from "#resources/tabs/contracts.ts";
import {
  type DashboardSection,
  getDashboardSectionsBunch,
  SectionedDashboard,
} from "../sections.tsx";
import { ArgoRecentActivity } from "./activity.tsx";
import { ArgoNeedsAttention } from "./attention.tsx";
import { ArgoHealthBanner } from "./health.tsx";
import { ApplicationSetsCard, ApplicationsCard, RolloutsCard } from "./summary.tsx";

export type ArgoDashboardSection = DashboardSection;

export const argoDashboardSectionInjectionToken = getInjectionToken<ArgoDashboardSection>({
  id: "argo-dashboard-section",
});

/** What Argo CD and Argo Rollouts have deployed, and what holds it up. */
export const ArgoDashboard = (props: KubernetesResourcePageProps) => (
  <OnlyIfServed
    clusterId={props.clusterId}
    resources={[...argoCdResources, ...argoRolloutsResources]}
    name="objects of Argo"
  >
    <SectionedDashboard {...props} sections={argoDashboardSectionInjectionToken} />
  </OnlyIfServed>
);

export const argoDashboardPage = getInjectable({
  id: "argo-dashboard-page",
  injectionToken: kubernetesResourceComponentInjectionToken.for(argoDashboardPath),
  instantiate: () => ArgoDashboard,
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
