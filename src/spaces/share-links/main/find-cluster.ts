/*
 * Answers two requests that come over channels: which server a cluster has, and which cluster here
 * a link means. A link names its cluster either by a hash of the server's address or by the id of
 * its entity, and the type of connection decides between the two. The search by hash takes each
 * address from the same function that answers the first request, so links are made and found again
 * with addresses of one form.
 */
import { make } from "#core/container/injectable.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { unwrapResultOrUndefined } from "#core/utilities/results/unwrap-result.ts";
import { type Entity, requestEntitiesWithKindInjectionToken } from "#kube/entities/contracts.ts";
import { getClusterApiUrlInjectionToken } from "#kube/kubeconfigs/contracts.ts";
import {
  getClusterAddressHash,
  getClusterServerChannel,
  getNavigateToSharedEntityIdChannel,
  kubeClusterEntityKindData,
  type SharedClusterMatch,
} from "../contracts.ts";

const toMatch = ({ metadata }: Entity): SharedClusterMatch => ({
  clusterId: metadata.id,
  entityUid: metadata.uid,
});

export const findClusterByClusterId = (
  clusters: readonly Entity[],
  id: string,
): SharedClusterMatch | undefined => {
  // Compares with the id of the entity, not with its uid.
  const cluster = clusters.find(({ metadata }) => metadata.id === id);

  return cluster && toMatch(cluster);
};

export const getClusterServerInjectable = make(
  "get-cluster-server",
  (di) =>
    async (clusterId: string): Promise<string | null> => {
      const getApiUrl = await di.inject(getClusterApiUrlInjectionToken, clusterId);

      return unwrapResultOrUndefined(await getApiUrl())?.replace(/\/$/, "") ?? null;
    },
);

export const findClusterByAddressHashInjectable = make(
  "find-cluster-by-cluster-address-hash",
  (di) =>
    async (clusters: readonly Entity[], hash: string): Promise<SharedClusterMatch | undefined> => {
      // One after the other: most are found early.
      for (const cluster of clusters) {
        const server = await di.inject(getClusterServerInjectable)(cluster.metadata.id);

        // Passes over clusters without an address. Of two with the same server, the first in the
        // list wins.
        if (server && getClusterAddressHash(server) === hash) {
          return { ...toMatch(cluster), server };
        }
      }

      return undefined;
    },
);

export const getNavigateToSharedEntityIdInjectable = make(
  "get-navigate-to-shared-entity-id",
  (di) =>
    async ({
      connectionType,
      clusterSpecifier,
    }: {
      readonly connectionType: string;
      readonly clusterSpecifier: string;
    }): Promise<SharedClusterMatch | undefined> => {
      // Ends before any entities are requested if either part is empty.
      if (!connectionType || !clusterSpecifier) {
        return undefined;
      }

      const clusters = await di.inject(requestEntitiesWithKindInjectionToken)(
        kubeClusterEntityKindData,
      );

      // Only "direct" stands for a hash. Any other type is looked up by id.
      return connectionType === "direct"
        ? di.inject(findClusterByAddressHashInjectable)(clusters, clusterSpecifier)
        : findClusterByClusterId(clusters, clusterSpecifier);
    },
);

export const clusterServerListenerInjectable = getRequestChannelListenerInjectable({
  channel: getClusterServerChannel,
  getHandler: (di) => di.inject(getClusterServerInjectable),
});

export const navigateToSharedEntityIdListenerInjectable = getRequestChannelListenerInjectable({
  channel: getNavigateToSharedEntityIdChannel,
  getHandler: (di) => di.inject(getNavigateToSharedEntityIdInjectable),
});
