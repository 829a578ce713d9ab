import { comparer, computed } from "mobx";
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { clusterResourcesToShowInjectionToken } from "#kube/clusters/contracts.ts";
import {
  childOfGroupWatcherInjectionToken,
  createKubernetesClusterContextGroup,
  createKubernetesResourceKind,
  kubernetesClusterContextKind,
} from "#kube/clusters/entities/contracts.ts";
import {
  type ContributedEntity,
  entityApiVersion,
  entitySourceInjectionToken,
} from "#kube/entities/contracts.ts";
import { getKubeResourceName } from "#kube/kind-registry/display-names/contracts.ts";

type NavigatorGroup = {
  readonly groupId: string;
  readonly name: string;
  /** Otherwise the group stands in the cluster itself. */
  readonly parentGroupId?: string;
  /** The paths of which the cluster must serve one: those of all pages, unless given. */
  readonly shownFor?: readonly string[];
  /** The path of each page, by its id. */
  readonly pages: Readonly<Record<string, string>>;
};

/** Adds a group to the clusters in the navigator, with the pages of what each cluster serves and the user may see. */
export const getNavigatorGroupBunch = ({
  groupId,
  name,
  parentGroupId,
  pages,
  shownFor = Object.values(pages),
}: NavigatorGroup) => {
  const watch = (
    di: Di,
    clusterId: string,
    getEntities: (isServed: (path: string) => boolean) => readonly ContributedEntity[],
  ) => {
    const served = di.inject(clusterResourcesToShowInjectionToken, clusterId);

    return computed(() => getEntities((path) => served.has(path)), { equals: comparer.structural });
  };

  const watchGroup = (di: Di, clusterId: string) =>
    watch(di, clusterId, (isServed) =>
      shownFor.some(isServed)
        ? [
            createKubernetesClusterContextGroup({
              metadata: { id: groupId, name },
              spec: { clusterId, groupId },
            }),
          ]
        : [],
    );

  return getInjectableBunch({
    group: parentGroupId
      ? getInjectable({
          id: `${groupId}-group-source`,
          injectionToken: childOfGroupWatcherInjectionToken.for(parentGroupId),
          lifecycle: getKeyedSingletonLifecycle<string>(),
          instantiate: watchGroup,
        })
      : getInjectable({
          id: `${groupId}-group-source`,
          injectionToken: entitySourceInjectionToken,
          instantiate: (di) => ({
            forParentEntityKind: {
              apiVersion: entityApiVersion,
              kind: kubernetesClusterContextKind,
            },
            watchChildrenFor: ({ entity }) => watchGroup(di, entity.get().metadata.id),
          }),
        }),
    pages: getInjectable({
      id: `pages-of-${groupId}`,
      injectionToken: childOfGroupWatcherInjectionToken.for(groupId),
      lifecycle: getKeyedSingletonLifecycle<string>(),
      instantiate: (di, clusterId: string) =>
        watch(di, clusterId, (isServed) =>
          Object.entries(pages)
            .filter(([, path]) => isServed(path))
            .map(([id, path]) =>
              createKubernetesResourceKind({
                metadata: { id, name: getKubeResourceName(path) },
                spec: { clusterId, path },
              }),
            ),
        ),
    }),
  });
};
