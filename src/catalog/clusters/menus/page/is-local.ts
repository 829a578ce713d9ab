import { computed } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { clusterEntityKind } from "#kube/clusters/entities/contracts.ts";
import { entitiesWithKindInjectionToken } from "#kube/entities/contracts.ts";

/** Whether the user's own kubeconfigs name the cluster. Those of clouds and spaces are not his to change. */
export const isLocalClusterInjectable = getInjectable({
  id: "is-local-cluster",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const clusters = di.inject(entitiesWithKindInjectionToken, clusterEntityKind);

    return computed(() =>
      clusters.get().some(({ metadata: { id, labels } }) => id === clusterId && labels.isLocal),
    );
  },
});
