/*
 * Renders what a cluster tab shows. MainContentForKubeTab turns the tab id into page data, sets
 * the cluster id for what is below it and puts a gate before the content. Page then picks the
 * component registered for the resource or a generic fallback, and Siblings adds contributions
 * beside it. Which tabs prefer the fallback is kept in a set of tab ids that lives in memory, and
 * an id leaves it when its tab closes.
 */
import { observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import type { ComponentProps } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import {
  computedInjectManyInjectionToken,
  computedInjectManyWithMetaInjectionToken,
} from "#core/container/reactive/computed-inject-many.ts";
import { computedInjectMaybeInjectionToken } from "#core/container/reactive/computed-inject-maybe.ts";
import { ClusterIdProvider } from "#kube/clusters/page/contracts.ts";
import { InfoPanel } from "#ui/components/indicators/notice.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { Div } from "#ui/elements/elements.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import { ErrorBoundary } from "#ui/elements/error-boundaries/error-boundary.tsx";
import {
  onTabCloseInjectionToken,
  tabIdsShownOutsideMainViewInjectable,
} from "#workspace/main-view/contracts.ts";
import {
  currentKubeResourceContext,
  type KubernetesResourcePageProps,
  kubernetesResourceComponentInjectionToken,
  kubernetesResourceFallbackComponentInjectionToken,
  kubernetesResourceKindTabDataHasLoadedReactiveInjectionToken,
  kubernetesResourceKindTabDataReactiveInjectionToken,
  kubernetesResourceSiblingComponentInjectionToken,
  preferGenericRendererForTabInjectionToken,
  setPreferGenericRendererForTabInjectionToken,
} from "../contracts.ts";
import { ClusterOfTabConnected, ClusterOfTabReached } from "./cluster-gate.tsx";

export const preferencesInjectable = make("tabs-that-prefer-generic-renderer", () =>
  observable.set<string>(),
);

/**
 * Reads the observable set at each call, so an observer that calls this while rendering is
 * rendered again when the preference of its tab changes.
 */
export const preferGenericRendererForTabInjectable = provide(
  preferGenericRendererForTabInjectionToken,
  (di) => (tabId) => di.inject(preferencesInjectable).has(tabId),
);

export const setPreferGenericRendererForTabInjectable = provide(
  setPreferGenericRendererForTabInjectionToken,
  (di) => (tabId, isPreferred) => {
    const preferences = di.inject(preferencesInjectable);
    // False and undefined both remove the id; the cleanup on close relies on the latter. Removing
    // an id that is not there does nothing.
    runInAction(() => (isPreferred ? preferences.add(tabId) : preferences.delete(tabId)));
  },
);

export const cleanupPreferGenericRendererOnTabCloseInjectable = getInjectable({
  id: "cleanup-prefer-generic-renderer-on-tab-close",
  injectionToken: onTabCloseInjectionToken,
  instantiate:
    (di) =>
    ({ id }) =>
      di.inject(setPreferGenericRendererForTabInjectable)(id, undefined),
});

/**
 * The last resort, for a resource without a component of its own and without an enabled fallback.
 */
const NoPage = ({ resource }: KubernetesResourcePageProps) => (
  <InfoPanel>{`There is no view of "${resource}" yet.`}</InfoPanel>
);

/**
 * Chooses the view of a page: the component made for this very resource comes first, unless the
 * tab prefers the generic one. With that preference the fallback is taken even if it is just the
 * notice of NoPage.
 */
const Page = observer((props: KubernetesResourcePageProps) => {
  const Component = useInject(computedInjectMaybeInjectionToken)(
    kubernetesResourceComponentInjectionToken.for(props.resource),
  ).get();
  const prefersGeneric = useInject(preferGenericRendererForTabInjectionToken)(props.tabId);

  // Each isEnabled gives a reactive value that is read during rendering, so a fallback can come
  // and go while the page is open. The lowest order number wins. For A with 10 and B and C with 5
  // each, reversing gives C, B, A; the sort is stable and keeps C before B, so C is taken.
  const fallbacks = useInject(computedInjectManyInjectionToken)(
    kubernetesResourceFallbackComponentInjectionToken,
  )
    .get()
    .filter(({ isEnabled }) => isEnabled(props).get());
  // The later of equals wins.
  const fallback = fallbacks
    .toReversed()
    .toSorted((one, other) => one.orderNumber - other.orderNumber)[0];
  const Fallback = fallback?.Component ?? NoPage;

  return Component && !prefersGeneric ? <Component {...props} /> : <Fallback {...props} />;
});

/**
 * Each contribution has an error boundary of its own, so one that throws does not take the page or
 * its neighbours with it. The id of the injectable serves as key and stays the same when others
 * are added or removed.
 */
const Siblings = observer((props: KubernetesResourcePageProps) =>
  useInject(computedInjectManyWithMetaInjectionToken)(
    kubernetesResourceSiblingComponentInjectionToken,
  )
    .get()
    .map(({ instance, meta: { id } }) => (
      <ContributionErrorBoundary
        key={id}
        surface="kubernetes-resource-sibling"
        id={id}
        Contribution={instance}
        contributionProps={props}
      />
    )),
);

/** The content of a tab that is about a page of a cluster. */
export const MainContentForKubeTab = observer(
  ({ tabId, ...props }: ComponentProps<typeof Div> & { readonly tabId: string }) => {
    // All hooks are called before the early return below, as React needs the same hooks in the
    // same order at each render.
    const data = useInject(kubernetesResourceKindTabDataReactiveInjectionToken, tabId).get();
    const hasLoaded = useInject(kubernetesResourceKindTabDataHasLoadedReactiveInjectionToken).get();

    const isInWindowOfItsOwn = useInject(tabIdsShownOutsideMainViewInjectable).has(tabId);

    // Missing data has two meanings. Before the store has loaded, the page may still turn up, so a
    // spinner is shown; after that the tab has none, and the text says so.
    if (!data) {
      return hasLoaded ? (
        <Div $padding="m" {...props}>
          This tab is no longer available.
        </Div>
      ) : (
        <Div
          $flex={{ verticalAlign: "center", horizontalAlign: "center" }}
          $height="full"
          {...props}
        >
          <Spinner $size="xl" />
        </Div>
      );
    }

    const page = { ...data, tabId };
    // The two gates are different components, so a tab that changes between them has its content
    // mounted anew and loses the local state in it.
    const Gate = isInWindowOfItsOwn ? ClusterOfTabConnected : ClusterOfTabReached;

    // The key gives each tab a fresh boundary, so an error of one tab does not stick when this
    // component gets another tab id. Siblings are placed outside the boundary and outside the
    // context of the current resource: they get the page by their props.
    const content = (
      <Div {...props}>
        <currentKubeResourceContext.Provider value={data.resource}>
          <Div $height="full">
            <ErrorBoundary key={tabId}>
              <Page {...page} />
            </ErrorBoundary>
          </Div>
        </currentKubeResourceContext.Provider>
        <Siblings {...page} />
      </Div>
    );

    return (
      <ClusterIdProvider value={data.clusterId}>
        <Gate clusterId={data.clusterId}>{content}</Gate>
      </ClusterIdProvider>
    );
  },
);
