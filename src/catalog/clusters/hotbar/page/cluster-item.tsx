/*
 * Draws clusters in the hotbar and the button that pins or unpins them. An item keeps just the
 * cluster's id, and its name and connection are read reactively, so it follows changes and
 * survives the loss of its cluster. The stylesheet at the end belongs to the item and relies on
 * the class names set there.
 */
import { observer } from "mobx-react";
import { clusterNavigatorItemKind } from "#catalog/clusters/contracts.ts";
import { ClusterIcon } from "#catalog/clusters/page/contracts.ts";
import { isInHotbarReactiveInjectionToken } from "#catalog/hotbar/contracts.ts";
import { getHotbarItemKindInjectableBunch } from "#catalog/hotbar/declaring/contracts.ts";
import { navigateToNavigatorPlaceInjectionToken } from "#catalog/navigator-items/contracts.ts";
import { getInjectableComponent2 } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { isClusterConnectedInjectionToken } from "#kube/clusters/records/contracts.ts";
import { PushPinIcon } from "#ui/components/icons/named-icons.tsx";
import { Button } from "#ui/elements/elements.ts";
import {
  clusterHotbarItemKind,
  pinClusterToHotbarInjectionToken,
  ToggleClusterInHotbarButton,
  unpinClusterFromHotbarInjectionToken,
} from "../contracts.ts";

type ClusterItemProps = {
  readonly id: string;
  /**
   * All that is stored with the item. Name and state are looked up by this id at each render.
   */
  readonly persistedData: { readonly clusterId: string };
};

/** A click takes the user to the cluster, and connects it. */
const ClusterItem = observer(({ persistedData: { clusterId } }: ClusterItemProps) => {
  // Undefined stands for a cluster that no longer exists. The item then stays in place, faded and
  // without a click handler. An empty name would still count as a cluster, as the check below is
  // for undefined alone.
  const name = useInject(clusterDisplayNameInjectionToken, clusterId).get();
  const label = name ?? "This cluster is gone";
  const isConnected = useInject(isClusterConnectedInjectionToken, clusterId).get();
  const navigate = useInject(navigateToNavigatorPlaceInjectionToken);

  return (
    <Button
      $className={["ClusterHotbarItem", { connected: isConnected }]}
      aria-label={label}
      $tooltip={{ contentText: label, position: "right" }}
      {...(name === undefined
        ? // Unlike a disabled one, it still has its tooltip.
          { "aria-disabled": true, $faded: true }
        : {
            // The ids match the kind, whose rows are identified by a cluster id alone.
            $onClick: () =>
              navigate({
                kind: clusterNavigatorItemKind as string,
                ids: [clusterId],
                activate: true,
              }),
          })}
    >
      <ClusterIcon clusterId={clusterId} $size="xl" />
    </Button>
  );
});

/**
 * Without scopes, a cluster has one place in the hotbar. The toggle button below asks with the
 * same empty list, and the two have to agree.
 */
export const clusterHotbarItemKindBunch = getHotbarItemKindInjectableBunch({
  kind: clusterHotbarItemKind,
  scopeIds: [],
  Component: ClusterItem,
});

export const toggleClusterInHotbarButton = getInjectableComponent2({
  id: "toggle-cluster-in-hotbar-button-component",
  injectionToken: ToggleClusterInHotbarButton,
  Component: observer(({ clusterId }: { readonly clusterId: string }) => {
    // The token is narrowed to the kind and then to its scopes, here none. What it gives is called
    // with the cluster id, and reading the result inside the observer redraws the button when the
    // cluster is pinned elsewhere.
    const isInHotbar = useInject(
      isInHotbarReactiveInjectionToken.for(clusterHotbarItemKind).for([]),
    )(clusterId).get();
    // Both are injected at every render, though a click uses one, because hooks mustn't depend on
    // a condition.
    const pin = useInject(pinClusterToHotbarInjectionToken);
    const unpin = useInject(unpinClusterFromHotbarInjectionToken);
    // Names what a click will do, not the present state: a pinned cluster reads "Unpin from
    // hotbar".
    const label = isInHotbar ? "Unpin from hotbar" : "Pin to hotbar";

    return (
      <PushPinIcon
        $size="m"
        $interactive={{ active: isInHotbar }}
        $tooltip={{ contentText: label, position: "right" }}
        aria-label={label}
        $onClick={() => (isInHotbar ? unpin : pin)(clusterId)}
      />
    );
  }),
});

/**
 * The dot of a connected cluster is an ::after element placed 2px from the lower right corner. It
 * needs the relative position of the item, or it would be placed against some outer element. Its
 * border has the colour of the menu's background, which sets it off from the icon.
 */
export const clusterHotbarStylesheet = asStylesheet({
  id: "catalog/cluster-hotbar",
  css: `
.ClusterHotbarItem {
  display: flex;
  align-items: center;
  justify-content: center;
  position: relative;
  width: 100%;
  height: 100%;
  border-radius: 4px;

  &:hover { background: var(--clusterMenuCellBackground); }

  &.connected::after {
    position: absolute;
    right: 2px;
    bottom: 2px;
    width: 8px;
    height: 8px;
    border: 1px solid var(--clusterMenuBackground);
    border-radius: 50%;
    background: var(--success);
    content: "";
  }
}
`,
});
