/*
 * Disconnects single clusters by asking for their deactivation, and whole groups by looking up the
 * entities below a catalog entity and disconnecting the clusters among them.
 */
import { provide } from "#core/container/injectable.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import {
  clusterConnectionStatusInjectionToken,
  requestClusterDeactivationInjectionToken,
} from "#kube/clusters/contracts.ts";
import { isKubernetesClusterContext } from "#kube/clusters/entities/contracts.ts";
import { requestDescendantEntitiesInjectionToken } from "#kube/entities/contracts.ts";
import {
  disconnectClusterInjectionToken,
  disconnectClustersForEntityInjectionToken,
} from "../contracts.ts";

export const disconnectClusterInjectable = provide(disconnectClusterInjectionToken, async (di) =>
  di.inject(requestClusterDeactivationInjectionToken),
);

export const disconnectClustersForEntityInjectable = provide(
  disconnectClustersForEntityInjectionToken,
  async (di) => {
    const requestDescendants = di.inject(requestDescendantEntitiesInjectionToken);
    const disconnect = await di.inject(disconnectClusterInjectionToken);

    return withTryForResult(async (entityUid: string) => {
      const entities = await requestDescendants(entityUid);
      // Everything but "disconnected" is kept, so a cluster whose status is "error" or "offline"
      // is deactivated too, not just those that are ready.
      const connected = entities
        .filter(isKubernetesClusterContext)
        .map(({ metadata }) => metadata.id)
        .filter(
          (id) => di.inject(clusterConnectionStatusInjectionToken, id).get() !== "disconnected",
        );

      // The requests run side by side. If one rejects, the rest still go on, but their outcome is
      // no longer waited for.
      await Promise.all(connected.map(disconnect));
    });
  },
);
