/*
 * Gives a cluster entity one child, the page of its costs, for as long as the cluster is ready.
 * The page is built once when the children begin to be watched, and a computed list then holds it
 * or nothing as readiness changes.
 */
import { comparer, computed } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import { clusterIsReadyInjectionToken } from "#kube/clusters/contracts.ts";
import {
  clusterEntityKind,
  createKubernetesResourceKind,
} from "#kube/clusters/entities/contracts.ts";
import { entitySourceInjectionToken } from "#kube/entities/contracts.ts";
import { costMonitoringPath } from "../contracts.ts";

export const costMonitoringEntityId = "cost-monitoring";

export const costMonitoringSource = getInjectable({
  id: "cost-monitoring-source",
  injectionToken: entitySourceInjectionToken,
  instantiate: (di) => ({
    forParentEntityKind: clusterEntityKind,
    watchChildrenFor: ({ entity }) => {
      const clusterId = entity.get().metadata.id;
      const isReady = di.inject(clusterIsReadyInjectionToken, clusterId);
      const page = createKubernetesResourceKind({
        metadata: { id: costMonitoringEntityId, name: "Cost Monitoring" },
        spec: { clusterId, path: costMonitoringPath },
      });

      // Every run makes a new array, so comparing by structure keeps equal lists from notifying
      // observers.
      return computed(() => (isReady.get() ? [page] : []), { equals: comparer.structural });
    },
  }),
});
