/*
 * Shows a cluster's icon, name and version on the left of the status bar, with a warning while its
 * subscriptions report errors. The observable cluster id of the active tab decides both whether
 * the item is visible and which cluster is drawn. The outer component reads that id and renders
 * the inner one only when it is defined, since the inner one needs it for its injections.
 */
import { computed } from "mobx";
import { observer } from "mobx-react";
import { ClusterIcon } from "#catalog/clusters/page/contracts.ts";
import { openSelectClusterCommandInjectionToken } from "#catalog/command-palette/contracts.ts";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { clusterVersionInjectionToken } from "#kube/clusters/contracts.ts";
import { subscriptionErrorsInjectionToken } from "#kube/stores/contracts.ts";
import { WarningIcon } from "#ui/components/icons/named-icons.tsx";
import { Button, Span } from "#ui/elements/elements.ts";
import { activeTabClusterIdReactiveInjectionToken } from "#workspace/main-view/contracts.ts";
import { statusBarItemInjectionToken } from "#workspace/status-bar/contracts.ts";

export const clusterIdForActiveTabInjectable = make("cluster-id-for-active-tab", (di) =>
  di.inject(activeTabClusterIdReactiveInjectionToken),
);

export const isClusterNameStatusBarItemVisibleInjectable = make(
  "is-cluster-name-status-bar-item-visible",
  (di) => {
    const clusterId = di.inject(clusterIdForActiveTabInjectable);

    // Being computed, this notifies its observers only when visibility flips, not when the user
    // goes from one cluster tab to another.
    return computed(() => clusterId.get() !== undefined);
  },
);

const ClusterName = observer(({ clusterId }: { readonly clusterId: string }) => {
  // Without a name the label stays empty, even if the version is known. The name "dev" with the
  // version "v1.30" reads "dev (v1.30)", and just "dev" while there is no version.
  const name = useInject(clusterDisplayNameInjectionToken, clusterId).get();
  const version = useInject(clusterVersionInjectionToken, clusterId).get();
  const openPicker = useInject(openSelectClusterCommandInjectionToken);
  // A single subscription error is enough to show the warning, which goes away once the list is
  // empty again. The read happens while an observer renders, so a change to the list redraws the
  // button.
  const isCurrent = useInject(subscriptionErrorsInjectionToken, clusterId).get().length === 0;

  return (
    <Button
      $flex={{ verticalAlign: "center", gap: "xs" }}
      $width={{ max: "full" }}
      $onClick={openPicker}
    >
      <ClusterIcon clusterId={clusterId} $size="m" />
      <Span $font={{ textOverflow: "ellipsis" }}>
        {name && [name, version && `(${version})`].filter(Boolean).join(" ")}
      </Span>
      {!isCurrent && (
        <WarningIcon $size="s" $color="warning" $tooltip="What is shown may be out of date" />
      )}
    </Button>
  );
});

/** The cluster of the tab in front. A click lets the user go to another one. */
export const StatusBarClusterName = getInjectableComponent({
  id: "status-bar-cluster-name",
  Component: observer(() => {
    const clusterId = useInject(clusterIdForActiveTabInjectable).get();

    // The same test against undefined as in the visibility rule above. The two have to agree, or
    // the status bar would show an empty item or hide a filled one.
    return clusterId !== undefined && <ClusterName clusterId={clusterId} />;
  }),
});

export const clusterNameStatusBarItemInjectable = getInjectable({
  id: "cluster-name-status-bar-item",
  injectionToken: statusBarItemInjectionToken,
  instantiate: (di) => ({
    Component: StatusBarClusterName,
    position: "left" as const,
    orderNumber: 20,
    isVisible: di.inject(isClusterNameStatusBarItemVisibleInjectable),
  }),
});
