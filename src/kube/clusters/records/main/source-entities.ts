/*
 * Contributes to the catalog in main what the application window reports, as two levels of
 * children. Source folders go below the auto-discovered entity, and the clusters of a source go
 * below its folder. The levels are linked by the id in the folder's metadata, which is also the
 * argument of the second channel.
 */
import { computed } from "mobx";
import { followComputedChannelInjectionToken } from "#core/computed-channels/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { autoDiscoveredEntityKind } from "#kube/clusters/entities/contracts.ts";
import {
  type ContributedEntity,
  entityApiVersion,
  entitySourceInjectionToken,
} from "#kube/entities/contracts.ts";
import { clusterSourceKind } from "../contracts.ts";
import { clusterMaintenanceChannel, clusterSourceMaintenanceChannel } from "../source-channels.ts";

/**
 * Serves both channels until the window has answered, so a pending source looks like one without
 * children.
 */
const none: readonly never[] = [];

export const consumeClusterSourcesFromRendererInjectable = getInjectable({
  id: "consume-cluster-sources",
  injectionToken: entitySourceInjectionToken,
  instantiate: (di) => {
    // The channel takes no argument, so it is followed once here and the result is shared.
    const sources = di.inject(followComputedChannelInjectionToken)({
      channel: clusterSourceMaintenanceChannel,
      pendingValue: none,
    })();

    const folders = computed(() =>
      sources.get().map(
        (metadata): ContributedEntity => ({
          apiVersion: entityApiVersion,
          kind: clusterSourceKind,
          metadata,
        }),
      ),
    );

    return {
      forParentEntityKind: { apiVersion: entityApiVersion, kind: autoDiscoveredEntityKind },
      // The parent doesn't matter, as there is one list of sources.
      watchChildrenFor: () => folders,
    };
  },
});

export const consumeClustersOfClusterSourceFromRendererInjectable = getInjectable({
  id: "consume-clusters",
  injectionToken: entitySourceInjectionToken,
  instantiate: (di) => {
    const getClusters = di.inject(followComputedChannelInjectionToken)({
      channel: clusterMaintenanceChannel,
      pendingValue: none,
    });

    return {
      forParentEntityKind: { apiVersion: entityApiVersion, kind: clusterSourceKind },
      // A folder with the id `"cloud"` follows the clusters that the window serves for `"cloud"`.
      watchChildrenFor: ({ entity }) => getClusters(entity.get().metadata.id),
    };
  },
});
