import { kebabCase } from "es-toolkit";
import { comparer, computed } from "mobx";
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { toResourcePath } from "#kube/api/paths.ts";
import {
  clusterKnownResourcesInjectionToken,
  clusterResourcesToShowInjectionToken,
} from "#kube/clusters/contracts.ts";
import {
  childOfGroupWatcherInjectionToken,
  clusterEntityKind,
  createKubernetesClusterContextGroup,
  createKubernetesResourceKind,
} from "#kube/clusters/entities/contracts.ts";
import { type ContributedEntity, entitySourceInjectionToken } from "#kube/entities/contracts.ts";
import { getNameOfKind, getPluralOfKind } from "#kube/kind-registry/display-names/contracts.ts";

type Page = { readonly id: string; readonly name: string; readonly path: string };

type NavigatorGroup = {
  readonly groupId: string;
  readonly name: string;
  /** Otherwise the group stands in the cluster itself. */
  readonly parentGroupId?: string;
  /** The paths of which the cluster must serve one: those of all pages, unless given. */
  readonly shownFor?: readonly string[];
  /** Pages that every cluster with the group has. */
  readonly pages?: readonly Page[];
  /** The classes of the kinds whose lists stand in it. */
  readonly kinds?: readonly { readonly kind: string; readonly apiBase: string }[];
  /** What the ids of these begin with. */
  readonly idPrefix?: string;
  /** Shows also the lists of what the user may not see. */
  readonly isForAll?: boolean;
};

/** Adds a group to the clusters in the navigator, with the pages of what each cluster serves and the user may see. */
export const getNavigatorGroupBunch = ({
  groupId,
  name,
  parentGroupId,
  pages = [],
  kinds = [],
  idPrefix = "",
  shownFor,
  isForAll = false,
}: NavigatorGroup) => {
  const lists = kinds.map((kindClass) => ({
    id: `${idPrefix}${kebabCase(getPluralOfKind(kindClass))}`,
    name: getNameOfKind(kindClass),
    path: toResourcePath(kindClass.apiBase) ?? "",
  }));
  const neededPaths = shownFor ?? lists.map(({ path }) => path);

  const watch = (
    di: Di,
    clusterId: string,
    getEntities: (isServed: (path: string) => boolean) => readonly ContributedEntity[],
  ) => {
    const served = di.inject(
      isForAll ? clusterKnownResourcesInjectionToken : clusterResourcesToShowInjectionToken,
      clusterId,
    );

    return computed(() => getEntities((path) => served.has(path)), { equals: comparer.structural });
  };

  const watchGroup = (di: Di, clusterId: string) =>
    watch(di, clusterId, (isServed) =>
      neededPaths.some(isServed)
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
            forParentEntityKind: clusterEntityKind,
            watchChildrenFor: ({ entity }) => watchGroup(di, entity.get().metadata.id),
          }),
        }),
    pages: getInjectable({
      id: `pages-of-${groupId}`,
      injectionToken: childOfGroupWatcherInjectionToken.for(groupId),
      lifecycle: getKeyedSingletonLifecycle<string>(),
      instantiate: (di, clusterId: string) =>
        watch(di, clusterId, (isServed) =>
          [...pages, ...lists.filter(({ path }) => isServed(path))].map(
            ({ id, name: pageName, path }) =>
              createKubernetesResourceKind({
                metadata: { id, name: pageName },
                spec: { clusterId, path },
              }),
          ),
        ),
    }),
  });
};
