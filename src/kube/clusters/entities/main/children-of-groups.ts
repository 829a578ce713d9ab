import { computed } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { maybeGet } from "#core/utilities/reactive/reactive.ts";
import { entityApiVersion, entitySourceInjectionToken } from "#kube/entities/contracts.ts";
import {
  childOfGroupWatcherInjectionToken,
  isKubernetesClusterContextGroup,
  kubernetesClusterContextGroupKind,
} from "../contracts.ts";

export const childrenOfGroupsInjectable = getInjectable({
  id: "children-of-cluster-groups",
  injectionToken: entitySourceInjectionToken,
  instantiate: (di) => ({
    forParentEntityKind: { apiVersion: entityApiVersion, kind: kubernetesClusterContextGroupKind },
    watchChildrenFor: ({ entity }) => {
      const group = entity.get();

      if (!isKubernetesClusterContextGroup(group)) {
        return computed(() => []);
      }

      const contributions = di.inject(computedInjectManyInjectionToken)(
        childOfGroupWatcherInjectionToken.for(group.spec.groupId),
        group.spec.clusterId,
      );

      return computed(() => contributions.get().flatMap((contribution) => maybeGet(contribution)));
    },
  }),
});
