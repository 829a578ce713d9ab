/*
 * Gathers what lies in a group of a cluster from any number of contributors, which register under
 * a token made for the id of the group. The source below answers for group entities in the
 * catalog, while the standard pages call the function directly to learn whether a group has
 * content.
 */
import { computed } from "mobx";
import type { Di } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { maybeGet } from "#core/utilities/reactive/reactive.ts";
import { entityApiVersion, entitySourceInjectionToken } from "#kube/entities/contracts.ts";
import {
  type ClusterGroupSpec,
  childOfGroupWatcherInjectionToken,
  isKubernetesClusterContextGroup,
  kubernetesClusterContextGroupKind,
} from "../contracts.ts";

/** The children of a group of a cluster, whoever contributes them. */
export const watchChildrenOfGroup = (di: Di, { groupId, clusterId }: ClusterGroupSpec) => {
  // The group picks the token and the cluster is the parameter, so a contributor is made per
  // cluster.
  const contributions = di.inject(computedInjectManyInjectionToken)(
    childOfGroupWatcherInjectionToken.for(groupId),
    clusterId,
  );

  // Lists are joined in the order of the contributions: [a, b] and [c] give [a, b, c], and no
  // contribution gives an empty list.
  return computed(() => contributions.get().flatMap((contribution) => maybeGet(contribution)));
};

export const childrenOfGroupsInjectable = getInjectable({
  id: "children-of-cluster-groups",
  injectionToken: entitySourceInjectionToken,
  instantiate: (di) => ({
    forParentEntityKind: { apiVersion: entityApiVersion, kind: kubernetesClusterContextGroupKind },
    watchChildrenFor: ({ entity }) => {
      // Read once, as watching starts: the ids stay fixed for this watch.
      const group = entity.get();

      return isKubernetesClusterContextGroup(group)
        ? watchChildrenOfGroup(di, group.spec)
        : computed(() => []);
    },
  }),
});
