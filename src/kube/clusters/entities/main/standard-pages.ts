/*
 * Turns the fixed table of standard pages into entities for each cluster, and shows just those
 * that the user has a use for. The same function serves the top level and the inside of groups: a
 * group asks for its children, which leads back here through the token of that group with the
 * pages of the group. A page is judged by the resources served, a group by whether any child is
 * left.
 */
import { comparer, computed, type IComputedValue } from "mobx";
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import {
  clusterIsReadyInjectionToken,
  clusterResourcesToShowInjectionToken,
} from "#kube/clusters/contracts.ts";
import { type ContributedEntity, entitySourceInjectionToken } from "#kube/entities/contracts.ts";
import {
  childOfGroupWatcherInjectionToken,
  clusterEntityKind,
  createKubernetesClusterContextGroup,
  createKubernetesResourceKind,
  standardClusterPages,
} from "../contracts.ts";
import { watchChildrenOfGroup } from "./children-of-groups.ts";

/**
 * Both levels of the table share this type, which is why one function can handle either.
 */
type Pages = typeof standardClusterPages;

const watchPages = (
  di: Di,
  pages: Pages,
  clusterId: string,
): IComputedValue<readonly ContributedEntity[]> => {
  const isReady = di.inject(clusterIsReadyInjectionToken, clusterId);
  const served = di.inject(clusterResourcesToShowInjectionToken, clusterId);

  const toEntity = (page: Pages[number]): ContributedEntity => {
    // An entry with a group id is a group, and one without it is a page with a path.
    if ("groupId" in page) {
      const { groupId, name } = page;

      return createKubernetesClusterContextGroup({
        metadata: { id: groupId, name },
        spec: { clusterId, groupId },
      });
    }

    const { id, name, path } = page;

    return createKubernetesResourceKind({ metadata: { id, name }, spec: { clusterId, path } });
  };

  const watchWhetherShown = (page: Pages[number]): IComputedValue<boolean> => {
    if ("groupId" in page) {
      // This counts children from any contributor, so a group without standard pages to show still
      // appears if, say, custom resources fill it.
      const children = watchChildrenOfGroup(di, { clusterId, groupId: page.groupId });

      // Who may see nothing of a group has no use for it.
      return computed(() => children.get().length > 0);
    }

    // A page that is always shown needs no served path, but it still waits for the cluster to be
    // ready, which is checked below.
    return computed(() => page.isAlwaysShown || served.has(page.path));
  };

  // Built once, outside the computed: entities and their watchers stay the same objects, and a
  // change only filters them again. The order of the table is kept.
  const candidates = pages.map((page) => ({
    entity: toEntity(page),
    isShown: watchWhetherShown(page),
  }));

  // Filtering makes a new array each time, so the result is compared by content. Otherwise each
  // change in what is served would reach the watchers, even if no page came or went.
  return computed(
    () =>
      isReady.get()
        ? candidates.filter(({ isShown }) => isShown.get()).map(({ entity }) => entity)
        : [],
    { equals: comparer.structural },
  );
};

export const standardPagesOfClustersInjectable = getInjectable({
  id: "standard-pages-of-clusters",
  injectionToken: entitySourceInjectionToken,
  instantiate: (di) => ({
    forParentEntityKind: clusterEntityKind,
    watchChildrenFor: ({ entity }) =>
      watchPages(di, standardClusterPages, entity.get().metadata.id),
  }),
});

/**
 * One injectable for each group at the top level of the table, under the token of that group. The
 * group id in the injectable's id keeps them apart.
 */
export const standardPagesOfGroupsInjectableBunch = getInjectableBunch(
  standardClusterPages
    .filter((page) => "groupId" in page)
    .map(({ groupId, pages }) =>
      getInjectable({
        id: `standard-pages-of-${groupId}`,
        injectionToken: childOfGroupWatcherInjectionToken.for(groupId),
        lifecycle: getKeyedSingletonLifecycle<string>(),
        instantiate: (di, clusterId: string) => watchPages(di, pages, clusterId),
      }),
    ),
);
