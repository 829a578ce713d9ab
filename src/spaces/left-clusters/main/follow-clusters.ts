import { autorun, computed, reaction, runInAction } from "mobx";
import { hasAccessTokenInjectionToken } from "#account/contracts.ts";
import { ostrelIdUserIdInjectionToken } from "#core/account/contracts.ts";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { make } from "#core/container/injectable.ts";
import {
  clusterConnectionStatusInjectionToken,
  requestClusterDeactivationInjectionToken,
} from "#kube/clusters/contracts.ts";
import { kubernetesClusterContextKind } from "#kube/clusters/entities/contracts.ts";
import {
  entitiesWithKindInjectionToken,
  entityApiVersion,
  watchForChildrenOfEntityInjectionToken,
} from "#kube/entities/contracts.ts";
import { isSpacesClusterEntity, ostrelSpaceKind } from "#spaces/catalog/contracts.ts";
import { removeFileIfExistsInjectionToken } from "#storage/file-system/contracts.ts";
import { type KnownSharedCluster, knownSharedClustersInjectable } from "../contracts.ts";

export const sharedClustersInjectable = make("shared-clusters-of-catalog", (di) => {
  const clusters = di.inject(entitiesWithKindInjectionToken, {
    apiVersion: entityApiVersion,
    kind: kubernetesClusterContextKind,
  });

  return computed(() => clusters.get().filter(isSpacesClusterEntity));
});

/** Notices the clusters that the user has lost. While the platform can't be reached, the catalog goes on with them. */
export const leaveClustersInjectable = make("leave-shared-clusters", (di) => async () => {
  const known = await di.inject(knownSharedClustersInjectable).promise();
  const shared = di.inject(sharedClustersInjectable);
  const userId = di.inject(ostrelIdUserIdInjectionToken);
  const maySomebodyBeSignedIn = di.inject(hasAccessTokenInjectionToken);

  const leave = async (clusterId: string, cluster: KnownSharedCluster) => {
    known.set(clusterId, { ...cluster, hasLeft: true });
    await di.inject(requestClusterDeactivationInjectionToken)(clusterId);

    // It may be shared with the next user as well.
    if (!shared.get().some(({ metadata }) => metadata.id === clusterId)) {
      await di.inject(removeFileIfExistsInjectionToken)(cluster.kubeconfigPath);
    }
  };

  return reaction(
    () => ({
      // Nothing until the tokens could be read.
      user: userId.get() ?? (maySomebodyBeSignedIn.get() ? undefined : "nobody"),
      clusters: new Map(shared.get().map(({ metadata, spec }) => [metadata.id, spec.filePath])),
      // The application window forgets those whose tabs it has closed. They may be shared again by then.
      knownCount: known.size,
    }),
    ({ user, clusters }, before) =>
      runInAction(() => {
        if (user === undefined) {
          return;
        }

        for (const [clusterId, kubeconfigPath] of clusters) {
          if (!known.has(clusterId)) {
            known.set(clusterId, { userId: user, kubeconfigPath, hasLeft: false });
          }
        }

        for (const [clusterId, cluster] of [...known]) {
          const isGone = before?.clusters.has(clusterId) && !clusters.has(clusterId);

          if (!cluster.hasLeft && (isGone || cluster.userId !== user)) {
            void leave(clusterId, cluster);
          }
        }
      }),
    { fireImmediately: true },
  );
});

export const leavingClusters = getInstantInjectableBunch({
  id: "leaving-shared-clusters",
  run: { consumptions: [], instantiate: (di) => () => di.inject(leaveClustersInjectable)() },
});

/** Has the platform asked about connected clusters, also while no window shows their place in the catalog. */
export const askAboutConnectedClustersInjectable = make(
  "ask-about-connected-shared-clusters",
  (di) => () => {
    const shared = di.inject(sharedClustersInjectable);
    const watchChildren = di.inject(watchForChildrenOfEntityInjectionToken);
    const allSpaces = di.inject(entitiesWithKindInjectionToken, {
      apiVersion: entityApiVersion,
      kind: ostrelSpaceKind,
    });

    const isConnected = (clusterId: string) =>
      di.inject(clusterConnectionStatusInjectionToken, clusterId).get() !== "disconnected";

    return autorun(() => {
      const connected = shared.get().filter(({ metadata }) => isConnected(metadata.id));
      const spaceIds = new Set(connected.map(({ metadata }) => metadata.parentId));
      const spaces = allSpaces.get().filter(({ metadata }) => spaceIds.has(metadata.uid));

      for (const parentId of new Set(
        spaces.flatMap(({ metadata }) => [metadata.parentId, metadata.uid]),
      )) {
        watchChildren(parentId ?? "").get();
      }
    });
  },
);

export const askingAboutConnectedClusters = getInstantInjectableBunch({
  id: "asking-about-connected-shared-clusters",
  run: {
    consumptions: [],
    instantiate: (di) => () => di.inject(askAboutConnectedClustersInjectable)(),
  },
});
