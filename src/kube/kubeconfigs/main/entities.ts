import { computed } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import {
  autoDiscoveredEntityKind,
  createKubernetesClusterContext,
} from "#kube/clusters/entities/contracts.ts";
import { entityApiVersion, entitySourceInjectionToken } from "#kube/entities/contracts.ts";
import { clustersThatAreBeingDeletedInjectionToken } from "#kube/kubeconfigs/deleting/contracts.ts";
import { discoveredLocalKubeConfigsInjectionToken, localKubeConfigsKind } from "../contracts.ts";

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

    const children = computed(() =>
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

    return {
      forParentEntityKind: { apiVersion: entityApiVersion, kind: localKubeConfigsKind },
      watchChildrenFor: () => children,
    };
  },
});
