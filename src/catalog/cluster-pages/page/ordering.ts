/*
 * Sorts the children of clusters and of page groups by one shared list of standard page ids.
 */
import {
  mapComparatorInjectionToken,
  sortChildrenHandlerRegistrationInjectionToken,
} from "#catalog/entities/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import {
  kubernetesClusterContextGroupKind,
  kubernetesClusterContextKind,
  standardClusterPages,
} from "#kube/clusters/entities/contracts.ts";
import { entityApiVersion } from "#kube/entities/contracts.ts";

/**
 * Puts each group id directly before the ids of its pages, so groups and pages share one
 * numbering. A page "a" followed by a group "g" with the pages "x" and "y" gives a 0, g 1, x 2 and
 * y 3.
 */
const ids = standardClusterPages.flatMap((page) =>
  "groupId" in page ? [page.groupId, ...page.pages.map(({ id }) => id)] : page.id,
);

/** What clusters have by themselves comes first, in its own order. */
const getOrderingInjectable = (id: string, parentKind: string) =>
  getInjectable({
    id,
    injectionToken: sortChildrenHandlerRegistrationInjectionToken,
    instantiate: (di) => {
      const compare = di.inject(mapComparatorInjectionToken)(
        new Map(ids.map((pageId, index) => [pageId, index])),
      );

      return {
        apiVersion: entityApiVersion,
        kind: parentKind,
        compare,
        orderNumberOf: compare.orderNumberOf,
      };
    },
  });

export const sortClusterChildrenInjectable = getOrderingInjectable(
  "sort-cluster-children",
  kubernetesClusterContextKind,
);

/**
 * Registered for the group kind as a whole, so it is not limited to one group.
 */
export const sortWorkloadsChildrenInjectable = getOrderingInjectable(
  "sort-workloads-children",
  kubernetesClusterContextGroupKind,
);
