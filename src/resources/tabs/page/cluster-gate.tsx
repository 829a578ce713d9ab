import { computed } from "mobx";
import { observer } from "mobx-react";
import type { ReactNode } from "react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { computedInjectMaybeInjectionToken } from "#core/container/reactive/computed-inject-maybe.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import {
  connectClusterInApplicationWindowInjectionToken,
  whyClusterCouldNotConnectInjectionToken,
} from "#kube/clusters/connecting/contracts.ts";
import {
  clusterConnectionStatusInjectionToken,
  clusterIsGoneInjectionToken,
  clusterIsReadyInjectionToken,
  clusterKnownResourcesInjectionToken,
} from "#kube/clusters/contracts.ts";
import { clusterRecordStatusInjectionToken } from "#kube/clusters/records/contracts.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { WarningIcon } from "#ui/components/icons/named-icons.tsx";
import { InfoPanel } from "#ui/components/indicators/notice.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { P } from "#ui/elements/elements.ts";

/** How a cluster is connected, in the words of the catalog. */
export const clusterPhaseInjectable = getInjectable({
  id: "phase-of-cluster-of-tab",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const status = di.inject(clusterConnectionStatusInjectionToken, clusterId);
    const isReady = di.inject(clusterIsReadyInjectionToken, clusterId);
    const phaseInCatalog = di.inject(clusterRecordStatusInjectionToken, clusterId);

    return computed(() => {
      switch (status.get()) {
        case "access-granted":
          return isReady.get() ? "connected" : "connecting";
        case "connecting":
          return "connecting";
        case "offline":
        case "error":
          return "connection-error";
        case "access-denied":
          return "auth-error";
        default:
          return phaseInCatalog.get();
      }
    });
  },
});

const getMessage = (phase: string, name: string) =>
  ({ connecting: `Connecting to ${name}…`, disconnected: `${name} is not connected.` })[phase] ??
  `Ostrel could not connect to ${name}.`;

/** Also over the details that are open beside the page: they can neither be kept current nor do anything. */
const overWholeTab = {
  position: "absolute",
  inset: 0,
  zIndex: "calc(var(--z-index-drawer) + 1)",
  background: "var(--mainBackground)",
} as const;

/** Stands in the place of a cluster's page until the cluster is connected. */
export const ClusterOfTabConnected = getInjectableComponent<{
  readonly clusterId: string;
  readonly children?: ReactNode;
}>({
  id: "cluster-of-tab-connected",
  Component: observer(({ clusterId, children }) => {
    const computedInjectMaybe = useInject(computedInjectMaybeInjectionToken);
    const phase = useInject(clusterPhaseInjectable, clusterId).get();
    const name = useInject(clusterDisplayNameInjectionToken, clusterId).get() ?? clusterId;
    const connect = computedInjectMaybe(connectClusterInApplicationWindowInjectionToken).get();
    const getReason = computedInjectMaybe(whyClusterCouldNotConnectInjectionToken).get();
    const isFailed = phase !== "connecting" && phase !== "disconnected";
    // While it connects, a login may wait for the user.
    const reason = getReason?.(clusterId).get();

    const isGone = useInject(clusterIsGoneInjectionToken, clusterId).get();

    if (isGone) {
      return (
        <InfoPanel $style={overWholeTab}>The cluster of this tab is no longer there.</InfoPanel>
      );
    }

    if (phase === "connected") {
      return children;
    }

    return (
      <InfoPanel
        $flex={{
          direction: "vertical",
          verticalAlign: "center",
          horizontalAlign: "center",
          gap: "m",
        }}
        $style={overWholeTab}
      >
        {phase === "connecting" && <Spinner $size="xl" />}
        {isFailed && <WarningIcon $size="xl" $color="warning" $tooltip="Connecting failed" />}
        <P $font={{ size: "m", bold: "600" }}>{getMessage(phase, name)}</P>
        {reason && (
          <P
            $color="textMuted"
            $font={{ size: "xs", forceWrap: true }}
            $style={{ maxWidth: "50%" }}
          >
            {reason}
          </P>
        )}
        {phase !== "connecting" && connect && (
          <PrimaryButton $onClick={() => connect(clusterId)}>Connect</PrimaryButton>
        )}
      </InfoPanel>
    );
  }),
});

/**
 * In the main view, whoever goes to a page connects its cluster first. So this stands there only for a cluster
 * that the user has disconnected, or for a tab of the last run whose cluster can't be reached. What a cluster has
 * shown before its connection failed stays: it is better than nothing.
 */
export const ClusterOfTabReached = observer(
  ({ clusterId, children }: { readonly clusterId: string; readonly children: ReactNode }) => {
    const phase = useInject(clusterPhaseInjectable, clusterId).get();
    const isGone = useInject(clusterIsGoneInjectionToken, clusterId).get();
    const hasBeenConnected = useInject(clusterKnownResourcesInjectionToken, clusterId).size > 0;
    const hasFailed = phase === "connection-error" || phase === "auth-error";

    // One of the last run is about to be connected.
    const isDisconnected = phase === "disconnected" && hasBeenConnected;

    return isGone || isDisconnected || (hasFailed && !hasBeenConnected) ? (
      <ClusterOfTabConnected clusterId={clusterId}>{children}</ClusterOfTabConnected>
    ) : (
      children
    );
  },
);
