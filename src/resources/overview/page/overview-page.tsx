import { observer } from "mobx-react";
import { useContributions } from "#core/container/components/use-contributions.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { ClusterPage } from "#resources/lists/page/cluster-page.tsx";
import {
  type KubernetesResourcePageProps,
  kubernetesResourceComponentInjectionToken,
} from "#resources/tabs/contracts.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import { clusterOverviewPartInjectionToken } from "../contracts.ts";

const Overview = observer(({ clusterId, tabId, resource }: KubernetesResourcePageProps) => (
  <ClusterPage clusterId={clusterId} tabId={tabId} resource={resource}>
    {useContributions(clusterOverviewPartInjectionToken).map(({ id, Component }) => (
      <ContributionErrorBoundary
        key={id}
        surface="cluster-overview"
        id={id}
        Contribution={Component}
        contributionProps={{ clusterId, tabId }}
      />
    ))}
  </ClusterPage>
));

/** What users see first of a cluster. */
export const overviewPage = getInjectable({
  id: "cluster-overview-page",
  injectionToken: kubernetesResourceComponentInjectionToken.for("/overview"),
  instantiate: () => Overview,
});
