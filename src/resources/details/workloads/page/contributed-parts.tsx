/*
 * Fills two places in the view of a container with what is contributed through injection tokens.
 * `PodContainerPort` renders a contributed component if there is one and falls back to plain text,
 * while `ContainerMetrics` renders every contribution, unless metrics of containers are hidden for
 * the cluster. Both are observers that read computed values, so they render again when
 * contributions change.
 */
import type { ContainerPort } from "kubernetes-types/core/v1.d.ts";
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { computedInjectManyWithMetaInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { computedInjectMaybeInjectionToken } from "#core/container/reactive/computed-inject-maybe.ts";
import { clusterHiddenMetricsPreferenceInjectionToken } from "#kube/clusters/preferences/contracts.ts";
import type { Pod } from "#kube/kinds/pod/pod.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import {
  podContainerPortComponentInjectionToken,
  podDetailsContainerMetricsInjectionToken,
} from "#resources/details/items/contracts.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";

/** With what others have for it, such as port forwards. The containers of a template have no ports yet. */
export const PodContainerPort = observer(
  ({
    pod,
    port,
    clusterId,
  }: {
    readonly pod: Pod;
    readonly port: ContainerPort;
    readonly clusterId: string;
  }) => {
    const Port = useInject(computedInjectMaybeInjectionToken)(
      podContainerPortComponentInjectionToken,
    ).get();
    // Kubernetes takes TCP when a port names no protocol. The default serves the text below; a
    // contributed component gets the port as it is.
    const { name, containerPort, protocol = "TCP" } = port;

    // A pod made from a template has an empty name and therefore gets the text even when a
    // component is contributed. A port 80 named "http" reads "http: 80/TCP", and without a name
    // "80/TCP".
    return Port && pod.getName() ? (
      <Port pod={pod} port={port} clusterId={clusterId} />
    ) : (
      <div>{[name, `${containerPort}/${protocol}`].filter(Boolean).join(": ")}</div>
    );
  },
);

export const ContainerMetrics = observer(
  ({
    pod,
    container,
    clusterId,
    tabId,
  }: ClusterTab & { readonly pod: Pod; readonly container: string }) => {
    const isHidden = useInject(clusterHiddenMetricsPreferenceInjectionToken, clusterId).has(
      "Container",
    );
    const contributions = useInject(computedInjectManyWithMetaInjectionToken)(
      podDetailsContainerMetricsInjectionToken,
    ).get();

    // Each contribution has its own error boundary, keyed by its id, so one that throws while
    // rendering need not take the others down.
    return isHidden
      ? null
      : contributions.map(({ instance, meta: { id } }) => (
          <ContributionErrorBoundary
            key={id}
            surface="pod-container-metrics"
            id={id}
            Contribution={instance}
            contributionProps={{
              container,
              clusterId,
              tabId,
              name: pod.getName(),
              namespace: pod.getNs() ?? "",
              uid: pod.getId(),
            }}
          />
        ));
  },
);
