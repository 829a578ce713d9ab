/*
 * Draws the settings of a cluster as a tab, with a list of sections and the blocks of the one
 * shown, and opens that tab on request. The tab's id is the cluster's id, which links the
 * components, the lookup by tab and the opener. They also share one observable box for each
 * cluster with the id of the shown section. The list and the opener write to it, and the blocks
 * follow it. What the sections and blocks contain comes from contributions.
 */
import { type IObservableValue, observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import {
  clusterSettingSectionInjectionToken,
  clusterSettingsBlockInjectionToken,
  showClusterSettingsTabInjectionToken,
} from "#catalog/clusters/contracts.ts";
import { ClusterIcon } from "#catalog/clusters/page/contracts.ts";
import { useContributions } from "#core/container/components/use-contributions.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import {
  getInjectable,
  getInjectable2,
  getKeyedSingletonLifecycle,
} from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { orderByOrderNumber } from "#core/utilities/contributions/order.ts";
import { shownClusterInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { clusterIsGoneInjectionToken } from "#kube/clusters/contracts.ts";
import { SettingsIcon } from "#ui/components/icons/named-icons.tsx";
import { InfoPanel } from "#ui/components/indicators/notice.tsx";
import { Button, Div, H1, Span } from "#ui/elements/elements.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import {
  clusterIdOfTabInjectionToken,
  mainViewTabHostKind,
} from "#workspace/main-view/contracts.ts";
import { getTabKind, getTabKindId, type TabProps } from "#workspace/tabs/contracts.ts";
import { getTabKindInjectableBunch } from "#workspace/tabs/declaring/contracts.ts";

/** The section that a cluster's settings show. */
export const shownSectionIdInjectable = getInjectable({
  id: "shown-cluster-settings-section",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // The cluster id is not used in the body, but it is the key of the singleton: each cluster gets
  // a box of its own, so a change of section in one tab leaves the others alone. The id has to be
  // one of those in sections.ts.
  instantiate: (_di, _clusterId: string): IObservableValue<string> => observable.box("general"),
});

type OfCluster = { readonly clusterId: string };

/**
 * The sections are read from a computed value, so the list follows contributions that come or go.
 * A click only sets the shared box; this list and the blocks then render again by themselves.
 */
const Sections = observer(({ clusterId }: OfCluster) => {
  const sections = useInject(computedInjectManyInjectionToken)(clusterSettingSectionInjectionToken);
  const shownId = useInject(shownSectionIdInjectable, clusterId);

  return (
    <nav className="sections">
      {orderByOrderNumber(sections.get()).map(({ id, label }) => {
        const isShown = id === shownId.get();

        return (
          <Button
            key={id}
            aria-current={isShown}
            $height="3xl"
            $padding={{ horizontal: "s" }}
            $border={{ radius: "m" }}
            $font={{ size: "s" }}
            $textAlign="left"
            $color={isShown ? "textHighlight" : "textDefault"}
            $backgroundColor={isShown ? "grey70" : { hover: "grey80" }}
            $onClick={() => runInAction(() => shownId.set(id))}
          >
            {label}
          </Button>
        );
      })}
    </nav>
  );
});

/**
 * Each block has an error boundary of its own, so one that throws while it renders does not take
 * the others with it. The blocks get nothing but the cluster id and inject the rest themselves.
 */
const Blocks = observer(({ clusterId }: OfCluster) => {
  const shownId = useInject(shownSectionIdInjectable, clusterId).get();

  return (
    <Div $flex={{ direction: "vertical", gap: "3xl" }} $flexChild="shrinkable">
      {useContributions(clusterSettingsBlockInjectionToken)
        .filter(({ parentId }) => parentId === shownId)
        .map(({ id, Component }) => (
          <ContributionErrorBoundary
            key={id}
            surface="cluster-settings-block"
            id={id}
            Contribution={Component}
            contributionProps={{ clusterId }}
          />
        ))}
    </Div>
  );
});

/**
 * The class names belong to the stylesheet at the end: "ClusterSettings" is the container whose
 * width is measured, and "page" holds the two columns that it rearranges.
 */
const Settings = observer(({ clusterId }: OfCluster) => (
  <div className="ClusterSettings">
    <Div $flex={{ direction: "vertical", gap: "3xl" }} $width={{ max: "content" }}>
      <H1
        $flex={{ verticalAlign: "center", gap: "s" }}
        $font={{ size: "xl" }}
        $color="textHighlight"
      >
        <ClusterIcon clusterId={clusterId} $size="3xl" />
        {useInject(shownClusterInjectionToken, clusterId).name.get()}
      </H1>
      <div className="page">
        <Sections clusterId={clusterId} />
        <Blocks clusterId={clusterId} />
      </div>
    </Div>
  </div>
));

/**
 * A tab can outlast its cluster. The check stands outside Settings, so that neither the heading
 * nor the blocks are rendered for a cluster that is gone.
 */
const SettingsOfTab = observer(({ tabId: clusterId }: TabProps) =>
  useInject(clusterIsGoneInjectionToken, clusterId).get() ? (
    <InfoPanel>The cluster of this tab is no longer there.</InfoPanel>
  ) : (
    <Settings clusterId={clusterId} />
  ),
);

/**
 * The tab may be narrow, so the text is cut with an ellipsis and the tooltip holds the whole
 * title. Without a name, the title is just "Settings".
 */
const Title = observer(({ tabId: clusterId }: TabProps) => {
  const name = useInject(shownClusterInjectionToken, clusterId).name.get();
  const title = name ? `Settings of ${name}` : "Settings";

  return (
    <Div $flex={{ verticalAlign: "center", gap: "xs" }} $width={{ min: "zero" }} $tooltip={title}>
      <SettingsIcon $size="m" />
      <Span $font={{ textOverflow: "ellipsis" }}>{title}</Span>
    </Div>
  );
});

/**
 * Shared by the declaration of the tab and the lookup below, which recognises the tab by this
 * kind.
 */
const tabKind = getTabKind()("cluster-settings");

/** Its id is that of the cluster. */
export const clusterSettingsTab = getTabKindInjectableBunch({
  tabHostKind: mainViewTabHostKind,
  kind: tabKind,
  Component: SettingsOfTab,
  Title,
});

export const clusterIdOfSettingsTabInjectable = getInjectable2({
  id: "cluster-id-of-settings-tab",
  injectionToken: clusterIdOfTabInjectionToken,
  // Answers for tabs of this kind only and gives undefined for others. The type of a tab is
  // compared with an id made from the kind and the scopes of the container, so the bare kind would
  // not do. kindTabId is the cluster id, because the opener below passes it as tabId.
  instantiate: (di) => () => (tab) =>
    tab.type === getTabKindId(tabKind, di.scopeIds) ? tab.kindTabId : undefined,
});

export const showClusterSettingsTabInjectable = getInjectable({
  id: "show-cluster-settings-tab",
  injectionToken: showClusterSettingsTabInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // Gets everything that it needs up front and returns the function that shows the tab. Callers
  // therefore await twice: once for this function and once for its result.
  instantiate: async (di, clusterId: string) => {
    const openTab = di.inject(clusterSettingsTab.openTab);
    const tabIsOpen = di.inject(clusterSettingsTab.tabIsOpen);
    const focusTab = di.inject(clusterSettingsTab.focusTab);
    const shownSectionId = di.inject(shownSectionIdInjectable, clusterId);

    return async ({ sectionId }: { readonly sectionId?: string } = {}) => {
      // The section is set before the tab is opened or focused, so that the tab does not first
      // show another one. Without a sectionId, the box stays as it is: a new one says "general", a
      // used one the last choice.
      if (sectionId !== undefined) {
        runInAction(() => shownSectionId.set(sectionId));
      }

      const tab = { tabId: clusterId };
      // An open tab is focused, not opened a second time. The outer parentheses matter: without
      // them, await would apply to the condition alone, and the function would be done before the
      // tab is shown.
      await ((await tabIsOpen(tab)) ? focusTab(tab) : openTab(tab));
    };
  },
});

/**
 * The query measures the settings container, not the window, so a narrow group of tabs counts even
 * in a wide window. Padding is not part of the measured width: a tab 600px wide leaves 600 - 2 ×
 * 32 = 536px, which is below 560px, so the sections move above the blocks and wrap in rows. The
 * rules in the query style only descendants, as a container cannot be styled by a query on itself.
 */
export const clusterSettingsStylesheet = asStylesheet({
  id: "catalog/clusters/settings",
  css: `
.ClusterSettings {
  container-type: inline-size;
  overflow: auto;
  height: 100%;
  padding: 32px;

  .page { display: flex; gap: 32px; }
  .sections { display: flex; flex: none; flex-direction: column; gap: 4px; width: 200px; }
}

/* Beside another group of tabs there is no room for two columns. */
@container (width < 560px) {
  .ClusterSettings {
    .page { flex-direction: column; }
    .sections { flex-flow: row wrap; width: auto; }
  }
}
`,
});
