import { getInjectableBunch } from "#core/container/bunch.ts";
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
import { type DashboardSection, SectionedDashboard } from "../sections.tsx";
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

const getSection = (section: ArgoDashboardSection) =>
  getInjectable({
    id: section.id,
    injectionToken: argoDashboardSectionInjectionToken,
    instantiate: () => section,
  });

const cards = [ApplicationsCard, ApplicationSetsCard, RolloutsCard];

export const argoDashboardSections = getInjectableBunch([
  getSection({ id: "argo-health", orderNumber: 10, group: "status", Component: ArgoHealthBanner }),
  ...cards.map((Component, index) =>
    getSection({
      id: `argo-summary-${index + 1}`,
      orderNumber: 20 + index,
      group: "top",
      Component,
    }),
  ),
  getSection({
    id: "argo-needs-attention-section",
    orderNumber: 30,
    group: "bottom",
    sizing: "hug",
    Component: ArgoNeedsAttention,
  }),
  getSection({
    id: "argo-recent-activity-section",
    orderNumber: 40,
    group: "bottom",
    minHeight: 260,
    Component: ArgoRecentActivity,
  }),
]);
