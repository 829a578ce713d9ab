/*
 * Puts the recorded clusters into the entity tree below a Torvik root. The source computes the
 * root's children from the persisted map, so a cluster that is added or removed changes the tree
 * without further calls. Each child also carries its engine's URL and username, by which the
 * page's menu recognises Torvik clusters.
 */
import { computed } from "mobx";
import { getCloudRootInjectableBunch, orPlaceholder } from "#clouds/accounts/main/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { createKubernetesClusterContext } from "#kube/clusters/entities/contracts.ts";
import { entityApiVersion, entitySourceInjectionToken } from "#kube/entities/contracts.ts";
import {
  nameOfTorvikCluster,
  torvikAddClusterPlaceholderKind,
  torvikClustersPersistedInjectionToken,
  torvikRootKind,
} from "../contracts.ts";

export const torvikRoot = getCloudRootInjectableBunch({
  kind: torvikRootKind,
  sourceId: "torvik-root",
  id: "torvik-root",
  name: "Torvik",
});

const addClusterPlaceholder = {
  kind: torvikAddClusterPlaceholderKind,
  id: "torvik-add-cluster",
  name: "Add cluster",
};

export const torvikClustersEntitySourceInjectable = getInjectable({
  id: "torvik-clusters-entity-source",
  injectionToken: entitySourceInjectionToken,
  instantiate: (di) => {
    const clusters = di.inject(torvikClustersPersistedInjectionToken);

    const children = computed(() => {
      // While there is no map yet this is undefined, and undefined is passed on instead of an
      // empty list, which keeps "not known" apart from "none".
      const known = clusters.reactive.current();
      // The context name has to be the one in the kubeconfig, where buildTorvikKubeconfig also
      // uses the cluster's host. If only one of them changed, the entity would point to a context
      // that its file lacks.
      const entities =
        known &&
        Array.from(known.values(), (cluster) =>
          createKubernetesClusterContext({
            metadata: { id: cluster.clusterId, name: nameOfTorvikCluster(cluster) },
            spec: {
              contextName: cluster.clusterHost,
              filePath: cluster.kubeconfigPath,
              torvikAuthUrl: cluster.authUrl,
              torvikUsername: cluster.username,
            },
          }),
        );

      return orPlaceholder(entities, addClusterPlaceholder);
    });

    return {
      id: "torvik-clusters",
      forParentEntityKind: { apiVersion: entityApiVersion, kind: torvikRootKind },
      watchChildrenFor: () => children,
    };
  },
});
