/*
 * Draws a cluster's row in the navigator and supplies what is particular to clusters: the icon on
 * the left, the colour of the line and the connection status on the right. The row places the
 * general icon slots, and the registrations that carry the fields of clusterEntityKind provide the
 * content for them. The status icon goes by the phase in the entity's status: a spinner while
 * connecting, a warning for a known failure, otherwise nothing.
 */
import { observer } from "mobx-react";
import { ToggleClusterInHotbarButton } from "#catalog/clusters/hotbar/contracts.ts";
import { ClusterIcon } from "#catalog/clusters/page/contracts.ts";
import { entityLineColorRegistrationInjectionToken } from "#catalog/entities/contracts.ts";
import {
  type NavigatorNodeProps,
  navigatorLeftIconRegistrationInjectionToken,
  navigatorNodeComponentInjectionToken,
  navigatorRightIconRegistrationInjectionToken,
} from "#catalog/navigator/contracts.ts";
import {
  NavigatorFolderRow,
  NavigatorIconLeft,
  NavigatorIconRight,
  navigatorLeftIconSize,
} from "#catalog/navigator/page/rows/contracts.ts";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useDi } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { shownClusterInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { whyClusterCouldNotConnectInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import {
  clusterEntityKind,
  kubernetesClusterContextKind,
} from "#kube/clusters/entities/contracts.ts";
import type { Entity } from "#kube/entities/contracts.ts";
import { WarningIcon } from "#ui/components/icons/named-icons.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { NavigatorHoverCommands } from "#ui/components/navigator-items/hover-commands.tsx";

export const clusterNavigatorNode = getInjectableComponent({
  id: "cluster-navigator-node-component",
  injectionToken: navigatorNodeComponentInjectionToken.for(kubernetesClusterContextKind),
  // The hotbar button sits within the hover commands, ahead of the icon on the right.
  Component: ({ node, tree }: NavigatorNodeProps) => (
    <NavigatorFolderRow node={node} tree={tree} icon={<NavigatorIconLeft node={node} />}>
      <NavigatorHoverCommands>
        <ToggleClusterInHotbarButton clusterId={node.value.metadata.id} />
      </NavigatorHoverCommands>
      <NavigatorIconRight node={node} />
    </NavigatorFolderRow>
  ),
});

export const clusterLeftIconInjectable = getInjectable({
  id: "cluster-left-icon",
  injectionToken: navigatorLeftIconRegistrationInjectionToken,
  instantiate: () => ({
    ...clusterEntityKind,
    Icon: ({ entity }: { readonly entity: Entity }) => (
      <ClusterIcon clusterId={entity.metadata.id} $size={navigatorLeftIconSize} />
    ),
  }),
});

export const clusterLineColorInjectable = getInjectable({
  id: "cluster-line-color",
  injectionToken: entityLineColorRegistrationInjectionToken,
  instantiate: (di) => ({
    ...clusterEntityKind,
    // An empty colour becomes undefined, so "no colour" has a single form for whoever asks.
    getColor: ({ metadata }) =>
      di.inject(shownClusterInjectionToken, metadata.id).color.get() || undefined,
  }),
});

/**
 * Keyed by the phase of the status. A phase without an entry counts as no failure, so a new kind
 * of failure shows no warning until it is listed here.
 */
const failures: Readonly<Record<string, string>> = {
  "auth-error": "You have no access to this cluster",
  "connection-error": "This cluster can't be reached",
};

/** Tells how the connection is while it is not simply there, or not wanted. */
const ConnectionStatus = ({ entity: { metadata, status } }: { readonly entity: Entity }) => {
  if (status?.phase === "connecting") {
    return <Spinner $size="s" $tooltip={{ contentText: "Connecting", position: "right" }} />;
  }

  // Undefined both without a status and for a phase that isn't listed, and then no icon is drawn.
  // For "auth-error" it is the text about missing access, which serves as the fallback tooltip.
  const failure = status && failures[status.phase];

  return failure && <FailedConnection clusterId={metadata.id} failure={failure} />;
};

/**
 * An observer, because the reason is read with get() while rendering: the tooltip changes when the
 * reason does, even if the props stay the same.
 */
const FailedConnection = observer(
  ({ clusterId, failure }: { readonly clusterId: string; readonly failure: string }) => {
    // Injected as many, so that having no provider is allowed. Only the first one is used, and the
    // general text stands in when there is none or when it gives null or undefined.
    const [getWhy] = useDi().injectMany(whyClusterCouldNotConnectInjectionToken);

    return (
      <WarningIcon
        $size="m"
        $color="warning"
        $tooltip={{ contentText: getWhy?.(clusterId).get() ?? failure, position: "right" }}
      />
    );
  },
);

export const clusterConnectionStatusIconInjectable = getInjectable({
  id: "cluster-connection-status-icon",
  injectionToken: navigatorRightIconRegistrationInjectionToken,
  instantiate: () => ({ ...clusterEntityKind, Icon: ConnectionStatus }),
});
