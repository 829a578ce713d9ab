import { getNavigatorItemKind, type NavigatorItem } from "#catalog/navigator-items/contracts.ts";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import {
  getComputedChannel,
  getMessageChannelToMain,
  getRequestChannel,
} from "#core/messaging/contracts.ts";
import type { ClusterContextSpec } from "#kube/clusters/entities/contracts.ts";
import { isKubernetesClusterContext } from "#kube/clusters/entities/contracts.ts";
import { type ContributedEntity, type Entity, entityApiVersion } from "#kube/entities/contracts.ts";

// Spaces in the catalog: folders of clusters that a team shares

/** The folder of the signed-in user's spaces, and of the invitations to others. */
export const ostrelSpacesRootKind = "OstrelSpacesRoot";
export const ostrelSpaceKind = "OstrelSpace";
export const ostrelSpaceInvitationKind = "OstrelSpaceInvitation";

/** The folder of all spaces, as extensions find it in the navigator. */
export const cohesaNavigatorItemKind = getNavigatorItemKind<NavigatorItem, []>()("cohesa");

export const ostrelSpaceNavigatorItemKind = getNavigatorItemKind<
  NavigatorItem,
  [spaceId: string]
>()("ostrel-space");

/** All times are ISO texts. */
export type OstrelSpaceSpec = {
  readonly displayName?: string | undefined;
  readonly description?: string | undefined;
  readonly createdAt: string;
  readonly updatedAt?: string | undefined;
  readonly createdById?: string | undefined;
  readonly website?: string | undefined;
};

export type OstrelSpaceInvitationSpec = {
  readonly spaceId?: string | undefined;
  readonly spaceName?: string | undefined;
  readonly spaceDescription?: string | undefined;
  readonly kind?: string | undefined;
  readonly createdById?: string | undefined;
  readonly createdAt?: string | undefined;
  readonly updatedAt?: string | undefined;
  readonly state?: string | undefined;
};

const createFor =
  <Spec>(kind: string) =>
  (entity: {
    readonly metadata: ContributedEntity["metadata"];
    readonly spec: Spec;
  }): ContributedEntity<Spec> => ({ apiVersion: entityApiVersion, kind, ...entity });

export const createOstrelSpace = createFor<OstrelSpaceSpec>(ostrelSpaceKind);
export const createOstrelSpaceInvitation =
  createFor<OstrelSpaceInvitationSpec>(ostrelSpaceInvitationKind);

/** The spec of a cluster that a space shares. */
export type SpacesClusterSpec = ClusterContextSpec & {
  readonly spaceName: string;
  /** The id of the user who shared it. */
  readonly createdById?: string;
};

export const isSpacesClusterEntity = (
  entity: Pick<Entity, "apiVersion" | "kind" | "metadata">,
): entity is Entity<SpacesClusterSpec> & { readonly spec: SpacesClusterSpec } =>
  isKubernetesClusterContext(entity) && entity.metadata.labels.isSpacesCluster === true;

/** Where the relays are that lead to shared clusters. */
export const ClusterConnectRegion = { US: "us", EU: "eu" } as const;
export type ClusterConnectRegion = (typeof ClusterConnectRegion)[keyof typeof ClusterConnectRegion];

export const ClusterConnectRegionLabels: Readonly<Record<ClusterConnectRegion, string>> = {
  us: "United States",
  eu: "Europe",
};

// What windows ask main

/** Asks the platform again, by main, for the spaces and invitations of the user. */
export const refreshSpacesChannel = getMessageChannelToMain("refresh-spaces-channel");

/** The same for the clusters in them. */
export const refreshSpacesClustersChannel = getMessageChannelToMain(
  "refresh-spaces-clusters-channel",
);

export const getDirectoryForKubeConfigsChannel = getRequestChannel<void, string>(
  "ostrel-spaces-get-directory-for-kube-configs",
);

/** Whether the agent of a shared cluster is connected. */
export const isSpacesClusterDeployedChannel = getRequestChannel<
  { readonly spaceName: string; readonly clusterId: string },
  boolean
>("is-spaces-cluster-deployed");

export const canDeleteSpaceChannel = getRequestChannel<{ readonly spaceName: string }, boolean>(
  "can-delete-space-channel",
);

export const removeSpaceChannel = getRequestChannel<{ readonly spaceName: string }>(
  "remove-space-channel",
);

/** Invitations that the user has yet to accept or to decline. */
export type PendingSpaceInvitation = OstrelSpaceInvitationSpec & { readonly id: string };

export const pendingSpaceInvitationsChannel = getComputedChannel<readonly PendingSpaceInvitation[]>(
  "pending-space-invitations",
);

/** Whether the user may delete a space. */
export const canDeleteSpaceInjectionToken =
  getServiceInjectionToken<(spaceName: string) => Promise<boolean>>("can-delete-space");
