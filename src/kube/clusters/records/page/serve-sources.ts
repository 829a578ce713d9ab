/*
 * Answers the two channels by which main learns of cluster sources. The first lists the registered
 * sources, the second gives the clusters of one of them as catalog entities. Both follow the
 * registrations reactively, so a source that is registered later appears without a restart.
 */
import { computed } from "mobx";
import { getPredictableIdInjectionToken } from "#core/basics/contracts.ts";
import { getComputedChannelObserverInjectable } from "#core/computed-channels/contracts.ts";
import { computedInjectManyWithMetaInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { createKubernetesClusterContext } from "#kube/clusters/entities/contracts.ts";
import { createLoading } from "#kube/entities/contracts.ts";
import { clusterSourceInjectionToken } from "../contracts.ts";
import { clusterMaintenanceChannel, clusterSourceMaintenanceChannel } from "../source-channels.ts";

const tags = [applicationWindowOnly];

export const serveClusterSourcesToMainInjectable = getComputedChannelObserverInjectable(
  clusterSourceMaintenanceChannel,
  (di) => {
    const sources = di.inject(computedInjectManyWithMetaInjectionToken)(
      clusterSourceInjectionToken,
    );

    // The id comes from the registration and not from the source, so two sources may have the same
    // name and still be told apart.
    return computed(() =>
      sources.get().map(({ instance, meta }) => ({ id: meta.id, name: instance.name })),
    );
  },
  { tags },
);

export const serveClustersOfClusterSourceToMainInjectable = getComputedChannelObserverInjectable(
  clusterMaintenanceChannel,
  (di, sourceId) => {
    const getPredictableId = di.inject(getPredictableIdInjectionToken);
    const sources = di.inject(computedInjectManyWithMetaInjectionToken)(
      clusterSourceInjectionToken,
    );

    return computed(() => {
      // Looked up inside the computed, so the answer changes when the source is registered or
      // removed.
      const source = sources.get().find(({ meta }) => meta.id === sourceId);

      // An unknown source has no clusters. Answering with the loading entity would suggest that
      // some are still to come.
      if (!source) {
        return [];
      }

      // `undefined` means the source is still looking and gives the loading entity, while an empty
      // list is a result and stays empty. The id combines both ids, since `"shop"` of one source
      // may also exist in another.
      return (
        source.instance.clusters.get()?.map(({ id, name, kubeconfigFilePath, contextName }) =>
          createKubernetesClusterContext({
            metadata: { id: getPredictableId(sourceId, id), name },
            spec: { filePath: kubeconfigFilePath, contextName },
          }),
        ) ?? createLoading()
      );
    });
  },
  { tags },
);
