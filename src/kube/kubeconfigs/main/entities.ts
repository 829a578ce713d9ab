/*
 * Puts kubeconfigs into the catalog's tree, on two levels. The first source gives the
 * auto-discovered entity a single folder as its child. The second gives that folder its own
 * children: the discovered clusters that are not being deleted, then the files and contexts that
 * can't be used. Both answer with MobX computed values, so the tree follows discovery, and the set
 * of clusters being deleted, by itself.
 */
import { computed } from "mobx";
import { getBasenameOfPathInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import {
  autoDiscoveredEntityKind,
  createKubernetesClusterContext,
} from "#kube/clusters/entities/contracts.ts";
import { entityApiVersion, entitySourceInjectionToken } from "#kube/entities/contracts.ts";
import { clustersThatAreBeingDeletedInjectionToken } from "#kube/kubeconfigs/deleting/contracts.ts";
import {
  discoveredLocalKubeConfigsInjectionToken,
  localKubeConfigsKind,
  unreadableKubeconfigKind,
  unreadableLocalKubeconfigsInjectionToken,
} from "../contracts.ts";

/**
 * Its kind ties the two levels together: the second source names the same kind as its parent.
 */
const folder = {
  apiVersion: entityApiVersion,
  kind: localKubeConfigsKind,
  metadata: { name: "Local Kubeconfigs", id: "local-kubeconfigs" },
};

export const localKubeconfigEntitySourceInjectable = getInjectable({
  id: "local-kubeconfigs-entities",
  injectionToken: entitySourceInjectionToken,
  instantiate: () => {
    const children = computed(() => [folder]);

    return {
      forParentEntityKind: { apiVersion: entityApiVersion, kind: autoDiscoveredEntityKind },
      watchChildrenFor: () => children,
    };
  },
});

export const localKubernetesClusterContextsInjectable = getInjectable({
  id: "local-kubernetes-cluster-contexts",
  injectionToken: entitySourceInjectionToken,
  instantiate: (di) => {
    const discovered = di.inject(discoveredLocalKubeConfigsInjectionToken);
    const beingDeleted = di.inject(clustersThatAreBeingDeletedInjectionToken);

    const unreadable = di.inject(unreadableLocalKubeconfigsInjectionToken);
    const getBasename = di.inject(getBasenameOfPathInjectionToken);

    // Computed apart from the children below, so that a change among the unreadable files alone
    // doesn't build every cluster's entity anew.
    const clusters = computed(() =>
      discovered
        .get()
        .filter(({ id }) => !beingDeleted.has(id))
        .map(({ id, name, contextName, kubeConfigPath }) =>
          createKubernetesClusterContext({
            metadata: { id, name, labels: { isLocal: true } },
            spec: { contextName, filePath: kubeConfigPath },
          }),
        ),
    );

    const children = computed(() => [
      ...clusters.get(),
      ...unreadable.get().map((spec) => {
        // Without a context name, the problem is that of the whole file, which then gives the id
        // and the name. Otherwise the context "old" of `/k/config` has the id `/k/config#old`,
        // which keeps it apart from the file and from its other contexts.
        const { filePath, contextName } = spec;

        return {
          apiVersion: entityApiVersion,
          kind: unreadableKubeconfigKind,
          metadata: {
            id: contextName ? `${filePath}#${contextName}` : filePath,
            name: contextName ?? getBasename(filePath),
          },
          spec,
        };
      }),
    ]);

    return {
      forParentEntityKind: { apiVersion: entityApiVersion, kind: localKubeConfigsKind },
      watchChildrenFor: () => children,
    };
  },
});
