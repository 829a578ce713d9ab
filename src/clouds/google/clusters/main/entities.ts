/*
 * Supplies the GKE part of the entity tree: a root, the projects below it and the clusters below
 * each project. Project entities carry the sign-in state and listing failure that the fetching of
 * clusters records, and the cluster source reads the state back from the entity. So a lost sign-in
 * turns the project's children into unknown ones and stops the requests, until the state is "ok"
 * again. While watched, clusters are listed anew with every minute.
 */
import { comparer, computed } from "mobx";
import {
  followListing,
  getCloudRootInjectableBunch,
  orPlaceholder,
  toChildren,
} from "#clouds/accounts/main/contracts.ts";
import {
  type GkeProjectSpec,
  gkeAccountAuthStatesInjectionToken,
  gkeAddProjectPlaceholderKind,
  gkeProjectKind,
  gkeProjectListingFailuresInjectionToken,
  gkeProjectsPersistedInjectionToken,
  gkeRootKind,
  parseGkeProjectSpec,
} from "#clouds/google/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { computedMinuteIntervalInjectionToken } from "#core/timers/contracts.ts";
import { createKubernetesClusterContext } from "#kube/clusters/entities/contracts.ts";
import {
  type ContributedEntity,
  createUnknown,
  entityApiVersion,
  entitySourceInjectionToken,
} from "#kube/entities/contracts.ts";
import { fetchGkeClustersInjectable, gkeKubeconfigPathForInjectable } from "./clusters.ts";

export const gkeRoot = getCloudRootInjectableBunch({
  kind: gkeRootKind,
  sourceId: "gke-root",
  id: "gke-root",
  name: "GKE",
});

/**
 * Handed over along with the projects, so that the root can offer a way to add one.
 */
const addProjectPlaceholder = {
  kind: gkeAddProjectPlaceholderKind,
  id: "gke-add-project",
  name: "Add project",
};

export const gkeProjectsEntitySourceInjectable = getInjectable({
  id: "gke-projects-entity-source",
  injectionToken: entitySourceInjectionToken,
  instantiate: (di) => {
    // The persisted store itself is injected and not its promise, since a computed value can't
    // wait.
    const projects = di.inject(gkeProjectsPersistedInjectionToken);
    const authStates = di.inject(gkeAccountAuthStatesInjectionToken);
    const failures = di.inject(gkeProjectListingFailuresInjectionToken);

    // Reads the projects, states and failures in one computed value, so a change in any of them
    // renews the entities. An account without a noted state counts as "ok".
    const children = computed(() => {
      const known = projects.reactive.current();
      // While nothing is loaded this stays undefined and doesn't become an empty list, so the two
      // cases remain distinct for what follows.
      const entities =
        known &&
        Array.from(
          known,
          ([projectId, { accountId, name }]): ContributedEntity => ({
            apiVersion: entityApiVersion,
            kind: gkeProjectKind,
            metadata: { id: projectId, name },
            spec: {
              projectId,
              accountId,
              auth: authStates.get(accountId) ?? { kind: "ok" },
              listingFailure: failures.get(projectId),
            } satisfies GkeProjectSpec,
          }),
        );

      return orPlaceholder(entities, addProjectPlaceholder);
    });

    return {
      id: "gke-projects",
      forParentEntityKind: { apiVersion: entityApiVersion, kind: gkeRootKind },
      watchChildrenFor: () => children,
    };
  },
});

export const gkeClustersEntitySourceInjectable = getInjectable({
  id: "gke-clusters-entity-source",
  injectionToken: entitySourceInjectionToken,
  instantiate: (di) => {
    const minute = di.inject(computedMinuteIntervalInjectionToken);
    const gkeKubeconfigPathFor = di.inject(gkeKubeconfigPathForInjectable);
    const fetchGkeClusters = di.inject(fetchGkeClustersInjectable);

    // The path comes from the same id and project as the one the kubeconfig is written under, and
    // the context name is the cluster's link in both places. If one of these changes alone, the
    // entity points to nothing.
    const list = async (accountId: string, projectId: string) => {
      const clusters = await fetchGkeClusters(accountId, projectId);

      // Keeps the order in which Google has listed the clusters, whichever path is ready first.
      return Promise.all(
        clusters.map(async ({ id, name, location, selfLink }) =>
          createKubernetesClusterContext({
            metadata: { id, name: `${name} (${location})` },
            spec: {
              contextName: selfLink,
              filePath: await gkeKubeconfigPathFor(id, projectId),
              origin: projectId,
              gkeProjectId: projectId,
            },
          }),
        ),
      );
    };

    return {
      id: "gke-clusters",
      forParentEntityKind: { apiVersion: entityApiVersion, kind: gkeProjectKind },
      onlyWhileWatched: true,
      watchChildrenFor: ({ entity }) => {
        // The comparison by structure matters, as each run builds a new object. A fetch may itself
        // record a listing failure, which changes the project's entity. The account and project
        // ids stay equal, so this counts as unchanged and doesn't set off another listing.
        const target = computed(
          () => {
            const { auth, accountId, projectId } = parseGkeProjectSpec(entity.get().spec) ?? {};

            return auth?.kind === "ok" && accountId && projectId
              ? { accountId, projectId }
              : undefined;
          },
          { equals: comparer.structural },
        );

        const clusters = followListing(
          async () => {
            // Read only so that a new minute starts a new listing. MobX notes what is read before
            // the first await, so this and the target have to stay at the top.
            minute.get();
            const project = target.get();

            // Without a target no request goes out, and the listing is undefined.
            return project && list(project.accountId, project.projectId);
          },
          (error) => {
            // The callback can also be called without an error, and then there is nothing to log.
            if (error) {
              di.inject(logErrorInjectionToken)(
                `Failed to fetch GKE clusters for project ${entity.get().metadata.id}`,
                error,
              );
            }
          },
        );

        return computed(() => {
          // Read before the target is looked at, so that the listing stays observed even while
          // there is no target. An older list may still be in it, but without a target the
          // children are reported as unknown.
          const listed = clusters.get();

          // Nobody asks before the user has signed in again.
          return target.get() ? toChildren(listed, (found) => found) : createUnknown();
        });
      },
    };
  },
});
