/*
 * Feeds the catalog's tree with spaces, with one source for each level: the root folder of the
 * signed-in user, the spaces and invitations in it, and the shared clusters in a space. Each
 * source names the parent kind it serves and returns an observable list of children. Parents steer
 * the lookups below them: the root's id is the user's id, and a space's name finds its clusters. A
 * cluster's entity is built after its kubeconfig is written, since it holds the path of that file.
 */
import { pick } from "es-toolkit";
import { computed } from "mobx";
import type { Invitation, Space, SpaceCluster } from "#account/platform/contracts.ts";
import { ostrelIdUserIdInjectionToken } from "#core/account/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { createKubernetesClusterContext } from "#kube/clusters/entities/contracts.ts";
import {
  type ContributedEntity,
  createLoading,
  createUnknown,
  entityApiVersion,
  entitySourceInjectionToken,
  rootEntity,
} from "#kube/entities/contracts.ts";
import { writeSharedKubeconfigInjectionToken } from "#spaces/share-proxy/main/contracts.ts";
import {
  createOstrelSpace,
  createOstrelSpaceInvitation,
  type OstrelSpaceInvitationSpec,
  type OstrelSpaceSpec,
  ostrelSpaceKind,
  ostrelSpacesRootKind,
} from "../contracts.ts";
import {
  clustersOfSpaceInjectable,
  invitationsOfUserInjectable,
  spacesOfUserInjectable,
} from "./platform-spaces.ts";

/** Features know by it which clusters are shared. */
const sourceId = "entity-source-ostrel-spaces";

/**
 * `pick` limits the spec to the listed fields, so whatever else the platform sends stays out of
 * the entity.
 */
const toSpace = (space: Space) =>
  createOstrelSpace({
    metadata: { id: space.id, name: space.name },
    spec: pick(space as Space & OstrelSpaceSpec, [
      "displayName",
      "description",
      "createdAt",
      "updatedAt",
      "createdById",
      "website",
    ]),
  });

/**
 * An invitation without a `spaceName` is called "Space". An empty name is kept, as `??` replaces
 * only null and undefined.
 */
const toInvitation = (invitation: Invitation) =>
  createOstrelSpaceInvitation({
    metadata: { id: invitation.id, name: String(invitation.spaceName ?? "Space") },
    spec: pick(invitation as Invitation & OstrelSpaceInvitationSpec, [
      "spaceId",
      "spaceName",
      "spaceDescription",
      "kind",
      "createdById",
      "createdAt",
      "updatedAt",
      "state",
    ]),
  });

/** The folder of the spaces: there only while somebody is signed in, and another one for each user. */
export const spacesRootSourceInjectable = getInjectable({
  id: `${sourceId}-root`,
  injectionToken: entitySourceInjectionToken,
  instantiate: (di) => {
    const userId = di.inject(ostrelIdUserIdInjectionToken);

    const children = computed((): readonly ContributedEntity[] => {
      const id = userId.get();

      // The user's id becomes the entity's id, and the source of spaces reads it back from there.
      return id
        ? [
            {
              apiVersion: entityApiVersion,
              kind: ostrelSpacesRootKind,
              metadata: { id, name: "Spaces" },
            },
          ]
        : [];
    });

    return {
      id: `${sourceId}-root`,
      forParentEntityKind: rootEntity,
      watchChildrenFor: () => children,
    };
  },
});

export const spacesSourceInjectable = getInjectable({
  id: `${sourceId}-spaces`,
  injectionToken: entitySourceInjectionToken,
  instantiate: (di) => ({
    id: `${sourceId}-spaces`,
    forParentEntityKind: { apiVersion: entityApiVersion, kind: ostrelSpacesRootKind },
    onlyWhileWatched: true,
    watchChildrenFor: ({ entity }) => {
      // Read once for each call, outside the computed, so both lists belong to this user for as
      // long as they are watched. Another user gets a root with another id.
      const userId = entity.get().metadata.id;
      const spaces = di.inject(spacesOfUserInjectable, userId);
      const invitations = di.inject(invitationsOfUserInjectable, userId);

      // Until the platform has answered, a loading entry takes the place of the spaces, while
      // invitations simply join once they are known. An empty answer isn't undefined, so a user
      // without spaces sees no loading entry.
      return computed(() => [
        ...(spaces.get()?.map(toSpace) ?? createLoading()),
        ...(invitations.get()?.map(toInvitation) ?? []),
      ]);
    },
  }),
});

export const spacesClustersSourceInjectable = getInjectable({
  id: sourceId,
  injectionToken: entitySourceInjectionToken,
  instantiate: (di) => {
    const writeKubeconfig = di.inject(writeSharedKubeconfigInjectionToken);
    const logWarning = di.inject(logWarningInjectionToken);

    const toCluster = async (spaceName: string, { id, name, createdById }: SpaceCluster) => {
      const written = await writeKubeconfig({ id, name, space: { name: spaceName } });

      // A failed write is logged and affects this cluster alone; the others in the space still get
      // their entities.
      if (!written.isOk) {
        logWarning(`[SPACES]: There is no kubeconfig for the shared cluster ${id}`, written.error);

        // It is shared all the same.
        return createUnknown();
      }

      // The label is what `isSpacesClusterEntity` looks for. Without it the cluster would count as
      // an ordinary context.
      return [
        createKubernetesClusterContext({
          metadata: { id, name, labels: { isSpacesCluster: true } },
          spec: {
            contextName: name,
            filePath: written.value,
            origin: spaceName,
            spaceName,
            createdById,
          },
        }),
      ];
    };

    return {
      id: sourceId,
      forParentEntityKind: { apiVersion: entityApiVersion, kind: ostrelSpaceKind },
      onlyWhileWatched: true,
      watchChildrenFor: ({ entity }) => {
        const entities = asyncComputed({
          getValueFromObservedPromise: async () => {
            // Its owners may rename it at any time.
            const { name } = entity.get().metadata;
            // The name and the list are both read before the first `await`, because MobX tracks
            // only what is read synchronously. After a rename from "shop" to "store" this picks
            // the list kept under "store".
            const listed = di.inject(clustersOfSpaceInjectable, name).get();

            // An undefined list is passed on and shows as loading below, while `[]` gives no
            // children. `Promise.all` keeps the platform's order, and `flat` joins the lists that
            // `toCluster` returns.
            return (
              listed &&
              (await Promise.all(listed.map((cluster) => toCluster(name, cluster)))).flat()
            );
          },
          betweenUpdates: "show-latest-value",
        }).value;

        // Loading shows only until the first list is complete. Later the latest list stays while
        // kubeconfigs are written again.
        return computed(() => entities.get() ?? createLoading());
      },
    };
  },
});
