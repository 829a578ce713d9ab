/*
 * Finds the custom resources among the paths that a cluster serves, and turns them into two levels
 * of the catalog: a group for each API group, and in it a page for each resource. Both levels read
 * the same grouped map, of which there is one per cluster, so they can't disagree. Until the
 * cluster is ready the map is empty, and so are both levels.
 */
import { comparer, computed } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import {
  clusterIsReadyInjectionToken,
  clusterResourcesToShowInjectionToken,
} from "#kube/clusters/contracts.ts";
import { entityApiVersion, entitySourceInjectionToken } from "#kube/entities/contracts.ts";
import { getNameOfResource } from "#kube/kind-registry/lookups/contracts.ts";
import {
  childOfGroupWatcherInjectionToken,
  createKubernetesClusterContextCustomResourceGroup,
  createKubernetesGenericCrdResourceKind,
  customResourcesGroupId,
  isKubernetesClusterContextCustomResourceGroup,
  kubernetesClusterContextCustomResourceGroupKind,
} from "../contracts.ts";

/** The API groups of Kubernetes itself whose names have a dot, as those of custom resources do. */
const ownGroups = new Set(
  [
    "admissionregistration",
    "apiextensions",
    "apiregistration",
    "authentication",
    "authorization",
    "certificates",
    "coordination",
    "discovery",
    "events",
    "flowcontrol.apiserver",
    "internal.apiserver",
    "metrics",
    "networking",
    "node",
    "rbac.authorization",
    "resource",
    "scheduling",
    "storage",
    "storagemigration",
  ].map((name) => `${name}.k8s.io`),
);

/**
 * The path is kept whole, as it serves as the id of the page and as the key for its name.
 */
type CustomResource = { readonly group: string; readonly path: string };

/** The custom resources that the user may see, by API group. */
export const customResourcesOfClusterInjectable = getInjectable({
  id: "custom-resources-of-cluster",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const isReady = di.inject(clusterIsReadyInjectionToken, clusterId);
    const served = di.inject(clusterResourcesToShowInjectionToken, clusterId);

    // Readiness is read first: while it is false, the served paths aren't looked at, and the
    // change to true computes the map anew.
    return computed(() => {
      const customResources = (isReady.get() ? [...served] : []).flatMap(
        (path): readonly CustomResource[] => {
          // The path starts with a slash, so the first part is skipped:
          // "/apis/example.com/v1/widgets" gives "apis" and "example.com". The default spares a
          // path with fewer than three parts from failing at the check for a dot.
          const [, api, group = ""] = path.split("/");

          // "/api/v1/pods" fails the first test, "/apis/apps/v1/deployments" the second, as "apps"
          // has no dot, and "/apis/networking.k8s.io/v1/ingresses" the third.
          return api === "apis" && group.includes(".") && !ownGroups.has(group)
            ? [{ group, path }]
            : [];
        },
      );

      // Groups come in the order in which their first resource was met. Each run makes a new map,
      // so whoever reads it is run again even if the content is the same.
      return Map.groupBy(customResources, ({ group }) => group);
    });
  },
});

export const customResourceGroupsInjectable = getInjectable({
  id: "custom-resource-groups",
  injectionToken: childOfGroupWatcherInjectionToken.for(customResourcesGroupId),
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const customResources = di.inject(customResourcesOfClusterInjectable, clusterId);

    // Compared by content, since the map is new at each run: a second resource in a known group
    // leaves this list equal, and its watchers undisturbed.
    return computed(
      () =>
        [...customResources.get().keys()].map((groupId) =>
          createKubernetesClusterContextCustomResourceGroup({
            metadata: { id: groupId, name: groupId },
            spec: { clusterId, groupId },
          }),
        ),
      { equals: comparer.structural },
    );
  },
});

export const customResourcePagesInjectable = getInjectable({
  id: "custom-resource-pages",
  injectionToken: entitySourceInjectionToken,
  instantiate: (di) => ({
    forParentEntityKind: {
      apiVersion: entityApiVersion,
      kind: kubernetesClusterContextCustomResourceGroupKind,
    },
    watchChildrenFor: ({ entity }) =>
      computed(() => {
        // Read inside the computed, so that the pages follow when the entity of the group changes.
        const parent = entity.get();

        if (!isKubernetesClusterContextCustomResourceGroup(parent)) {
          return [];
        }

        const { clusterId, groupId } = parent.spec;
        // Injecting on every run is cheap, as the lifecycle hands out the same computed for the
        // same cluster.
        const customResources = di.inject(customResourcesOfClusterInjectable, clusterId).get();

        // The group may have left the map while its entity is still being watched, which then has
        // no pages.
        return (customResources.get(groupId) ?? []).map(({ path }) =>
          createKubernetesGenericCrdResourceKind({
            metadata: { id: path, name: getNameOfResource(di, path) },
            spec: { clusterId, path },
          }),
        );
      }),
  }),
});
