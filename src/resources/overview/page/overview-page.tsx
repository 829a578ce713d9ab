/*
 * Builds the page for "/overview" out of all parts contributed under one token, so a part can be
 * added without a change here. Each part has an error boundary of its own and a spinner as its
 * fallback, and the stylesheet keeps the page hidden as long as one of these spinners is in it.
 */
import { observer } from "mobx-react";
import { useContributions } from "#core/container/components/use-contributions.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { ClusterPage } from "#resources/lists/page/cluster-page.tsx";
import {
  type KubernetesResourcePageProps,
  kubernetesResourceComponentInjectionToken,
} from "#resources/tabs/contracts.ts";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import { clusterOverviewPartInjectionToken } from "../contracts.ts";

/**
 * Both class names are used by the stylesheet below. Its selectors want the spinner as a direct
 * child of the page, so a wrapper around the fallback would end the hiding.
 */
const Overview = observer(({ clusterId, tabId, resource }: KubernetesResourcePageProps) => (
  <ClusterPage
    clusterId={clusterId}
    tabId={tabId}
    resource={resource}
    isOfAllNamespaces
    $relative
    $className="ClusterOverview"
  >
    {useContributions(clusterOverviewPartInjectionToken).map(({ id, Component }) => (
      <ContributionErrorBoundary
        key={id}
        surface="cluster-overview"
        id={id}
        Contribution={Component}
        contributionProps={{ clusterId, tabId }}
        fallback={<Spinner $size="xl" $className="partOnItsWay" />}
      />
    ))}
  </ClusterPage>
));

/** The page that users see first of a cluster. */
export const overviewPage = getInjectable({
  id: "cluster-overview-page",
  injectionToken: kubernetesResourceComponentInjectionToken.for("/overview"),
  instantiate: () => Overview,
});

/**
 * Visibility, unlike display, can be turned on again for a child of a hidden element, so the
 * spinner shows while the rest keeps its room. Several spinners lie on the same spot and look like
 * one.
 */
export const overviewStylesheet = asStylesheet({
  id: "resources/overview",
  css: `
/* The parts show together: one that came later would push the others away. With a universal selector behind :has(), the
   browser would style the whole page anew whenever anything in it changes. */
.ClusterOverview:has(> .partOnItsWay) { visibility: hidden; }

.ClusterOverview > .partOnItsWay {
  visibility: visible;
  position: absolute;
  top: 50%;
  left: 50%;
}
`,
});
