/*
 * Holds what main and windows agree on when a window needs something from the platform: the shapes
 * of the records, and channels that tie an id to the types of request and answer. A token made by
 * requesterFor takes its function type from the channel, so changing the types of a channel
 * changes what its callers must pass and await. Requests about an existing space address it by
 * name, whereas new teams and invitations carry its id. Fields that a record does not name arrive
 * as unknown and must be narrowed before use.
 */
import type { Role, RuledSpace, TeamOfSpace } from "#account/permissions/contracts.ts";
import type { PlatformUser } from "#core/account/contracts.ts";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getRequestChannel, type RequestChannel } from "#core/messaging/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";

// The platform's records, as far as something reads them. The rest is passed on as it comes.

type Other = { readonly [field: string]: unknown };

/**
 * The permission rules find users by id, so a member must have one.
 */
type Member = PlatformUser & { readonly id: string };

/**
 * The plain users are taken out first because members here carry more than an id. The result still
 * fits what the permission rules expect of a team.
 */
export type Team = Other &
  Omit<TeamOfSpace, "users"> & {
    readonly id: string;
    readonly name: string;
    readonly description?: string;
    readonly users?: readonly Member[];
  };
export type NewTeam = {
  readonly name: string;
  readonly description: string;
  readonly spaceId: string;
};

/**
 * Omit is applied to RuledSpace alone: on a type with an index signature it would lose the named
 * fields. A Space can be handed to the permission rules as it is.
 */
export type Space = Other &
  Omit<RuledSpace, "teams" | "users"> & {
    readonly id: string;
    readonly name: string;
    readonly teams?: readonly Team[];
    readonly users?: readonly Member[];
  };
/** The features that can be switched on for single spaces: none at present. */
export const spaceFeatures: readonly string[] = [];

export type NewSpace = Other & { readonly name: string };

/**
 * The permission rules read createdById to let creators delete their cluster; where it is missing,
 * only managers may.
 */
export type SpaceCluster = Other & {
  readonly id: string;
  readonly name: string;
  readonly createdById?: string;
};

export type InvitationDomain = Other & { readonly id: string; readonly domain: string };

/**
 * The list exists at run time and the type of kind is drawn from it, so a new kind is added in one
 * place.
 */
export const invitationEntityKinds = ["directInvite", "emailInvite", "weblinkInvite"] as const;

export type Invitation = Other & {
  readonly id: string;
  readonly kind?: (typeof invitationEntityKinds)[number];
  readonly spaceId: string;
  readonly invitedUsername?: string;
};

type SpaceName = { readonly name: string };
type TeamUser = { readonly username: string; readonly id: string };
type ClusterOfSpace = { readonly spaceName: string; readonly clusterId: string };
type NewSpaceCluster = {
  readonly clusterName: string;
  readonly description: string;
  readonly region: string;
  readonly spaceName: string;
};

// What main asks the platform for windows. Each has its channel, and the function by which windows ask.

// biome-ignore lint/suspicious/noConfusingVoidType: void is what a channel without a request is declared with
type Requester<Request, Answer> = [Request] extends [void]
  ? () => Promise<Answer>
  : undefined extends Request
    ? (request?: Request) => Promise<Answer>
    : (request: Request) => Promise<Answer>;

/**
 * The channel serves to infer the two types and is not used at run time, so whatever stands behind
 * the token has to use that same channel. By Requester, a void request gives a function without
 * arguments, string | undefined one with an optional argument, and other types one with a required
 * argument. Void is tested first because undefined fits it as well.
 */
const requesterFor = <Request, Answer>(_channel: RequestChannel<Request, Answer>, id: string) =>
  getServiceInjectionToken<Requester<Request, Answer>>(id);

/**
 * NewSpace allows further fields, so a misspelt one beside the name gets through the compiler.
 */
export const createSpaceChannel = getRequestChannel<NewSpace, Space>("create-space-channel");
/**
 * This id lacks the ending that the other tokens have. Refer to the constants, not to strings
 * built after a pattern.
 */
export const createSpaceInjectionToken = requesterFor(createSpaceChannel, "create-space");

/**
 * The new team sits in a field of its own, while a new space is the request itself.
 */
export const createTeamChannel = getRequestChannel<{ readonly team: NewTeam }, Team>(
  "create-team-channel",
);
export const createTeamInjectionToken = requesterFor(
  createTeamChannel,
  "create-team-injection-token",
);

/**
 * The id picks the invitation and is required; the other fields may be left out.
 */
export const updateInvitationChannel = getRequestChannel<
  Partial<Invitation> & { readonly id: string },
  Invitation
>("update-invitation-channel");
export const updateInvitationInjectionToken = requesterFor(
  updateInvitationChannel,
  "update-invitation-injection-token",
);

export const addTeamUserChannel = getRequestChannel<TeamUser, unknown>("add-team-user-channel");
export const addTeamUserInjectionToken = requesterFor(
  addTeamUserChannel,
  "add-team-user-injection-token",
);

/**
 * The name picks the space and the changes stand apart, so a new name among them does not hide the
 * one by which the space is found.
 */
export const updateSpaceChannel = getRequestChannel<
  SpaceName & { readonly changes: Partial<NewSpace> },
  Space
>("update-space-channel");
export const updateSpaceInjectionToken = requesterFor(
  updateSpaceChannel,
  "update-space-injection-token",
);

export const addInvitationDomainChannel = getRequestChannel<
  SpaceName & { readonly domain: string },
  InvitationDomain
>("add-invitation-domain");
export const addInvitationDomainInjectionToken = requesterFor(
  addInvitationDomainChannel,
  "add-invitation-domain-injection-token",
);

/**
 * Takes the id from the InvitationDomain record, not the domain text with which it was added.
 */
export const deleteInvitationDomainChannel = getRequestChannel<
  SpaceName & { readonly invitationDomainId: string },
  void
>("delete-invitation-domain");
export const deleteInvitationDomainInjectionToken = requesterFor(
  deleteInvitationDomainChannel,
  "delete-invitation-domain-injection-token",
);

/**
 * Role includes None, so the compiler accepts it in the request. The role in the answer may be
 * undefined, which callers have to handle.
 */
export const setUserRoleChannel = getRequestChannel<
  { readonly spaceName: string; readonly username: string; readonly role: Role },
  { readonly role: Role | undefined }
>("set-user-role");
export const setUserRoleInjectionToken = requesterFor(
  setUserRoleChannel,
  "set-user-role-injection-token",
);

/**
 * Adding and removing take the same TeamUser and both answer unknown, so the compiler does not
 * notice when the two are swapped.
 */
export const removeTeamUserChannel = getRequestChannel<TeamUser, unknown>(
  "remove-team-user-channel",
);
export const removeTeamUserInjectionToken = requesterFor(
  removeTeamUserChannel,
  "remove-team-user-injection-token",
);

export const removeSpaceUserChannel = getRequestChannel<
  SpaceName & { readonly username: string },
  void
>("remove-space-user-channel");
export const removeSpaceUserInjectionToken = requesterFor(
  removeSpaceUserChannel,
  "remove-space-user-injection-token",
);

export const deleteTeamChannel = getRequestChannel<{ readonly id: string }, void>(
  "delete-team-channel",
);
export const deleteTeamInjectionToken = requesterFor(
  deleteTeamChannel,
  "delete-team-injection-token",
);

/**
 * The name goes out as clusterName but comes back as name in the SpaceCluster.
 */
export const createSpaceClusterChannel = getRequestChannel<NewSpaceCluster, SpaceCluster>(
  "create-space-cluster-channel",
);
export const createSpaceClusterInjectionToken = requesterFor(
  createSpaceClusterChannel,
  "create-space-cluster-injection-token",
);

/**
 * Partial makes even spaceId optional, so it is up to the caller to fill in what an invitation
 * needs.
 */
export const createInvitationChannel = getRequestChannel<Partial<Invitation>, Invitation>(
  "create-invitation-channel",
);
export const createInvitationInjectionToken = requesterFor(
  createInvitationChannel,
  "create-invitation-injection-token",
);

export const getClusterTokenChannel = getRequestChannel<ClusterOfSpace, string>(
  "get-cluster-token-channel",
);
export const getClusterTokenInjectionToken = requesterFor(
  getClusterTokenChannel,
  "get-cluster-token-injection-token",
);

/**
 * Has the same types as the request for the cluster token, so a mix-up of the two compiles.
 */
export const getQuarnSecretChannel = getRequestChannel<ClusterOfSpace, string>(
  "get-quarn-secret-channel",
);
export const getQuarnSecretInjectionToken = requesterFor(
  getQuarnSecretChannel,
  "get-quarn-secret-injection-token",
);

/**
 * Answers with a Result, which callers unpack before they have the string; the other requests here
 * are declared with the bare value.
 */
export const getUserAvatarChannel = getRequestChannel<
  { readonly username: string },
  Result<string>
>("get-user-avatar-channel");
export const getUserAvatarInjectionToken = requesterFor(
  getUserAvatarChannel,
  "get-user-avatar-injection-token",
);

/**
 * The request may be undefined, so its function can be called with no argument at all.
 */
export const getManySpacesChannel = getRequestChannel<string | undefined, readonly Space[]>(
  "get-many-spaces-channel",
);
export const getManySpacesInjectionToken = requesterFor(
  getManySpacesChannel,
  "get-many-spaces-injection-token",
);

export const getSpaceClustersChannel = getRequestChannel<SpaceName, readonly SpaceCluster[]>(
  "get-space-clusters-channel",
);
export const getSpaceClustersInjectionToken = requesterFor(
  getSpaceClustersChannel,
  "get-space-clusters-injection-token",
);

export const getSpaceInvitationDomainsChannel = getRequestChannel<
  SpaceName,
  readonly InvitationDomain[]
>("get-space-invitation-domains-channel");
export const getSpaceInvitationDomainsInjectionToken = requesterFor(
  getSpaceInvitationDomainsChannel,
  "get-space-invitation-domains-injection-token",
);

/**
 * The query string is optional and stands beside the name, which is required.
 */
export const getSpaceChannel = getRequestChannel<
  SpaceName & { readonly queryString?: string },
  Space
>("get-space-channel");
export const getSpaceInjectionToken = requesterFor(getSpaceChannel, "get-space-injection-token");

export const getManyUsersChannel = getRequestChannel<string | undefined, readonly PlatformUser[]>(
  "get-many-users-channel",
);
export const getManyUsersInjectionToken = requesterFor(
  getManyUsersChannel,
  "get-many-users-injection-token",
);

export const getUserChannel = getRequestChannel<{ readonly username: string }, PlatformUser>(
  "get-user-channel",
);
export const getUserInjectionToken = requesterFor(getUserChannel, "get-user-injection-token");

/**
 * The answer is declared unknown and has to be narrowed before anything is read from it.
 */
export const getJoinCandidatesChannel = getRequestChannel<void, unknown>(
  "get-join-candidates-channel",
);

export const createJoinRequestChannel = getRequestChannel<{ readonly businessId: string }, unknown>(
  "create-join-request-channel",
);

export const getManyInvitationsChannel = getRequestChannel<void, readonly Invitation[]>(
  "get-many-invitations-channel",
);
export const getManyInvitationsInjectionToken = requesterFor(
  getManyInvitationsChannel,
  "get-many-invitations-injection-token",
);

/**
 * Needs the name of the space beside the cluster's id, so the id alone is not enough to delete a
 * cluster.
 */
export const deleteSpaceClusterChannel = getRequestChannel<ClusterOfSpace, void>(
  "delete-space-cluster-channel",
);
export const deleteSpaceClusterInjectionToken = requesterFor(
  deleteSpaceClusterChannel,
  "delete-space-cluster-injection-token",
);

/**
 * Asks without naming a space. SpaceCluster declares no field for its space, so code that needs
 * both is better served by asking space by space.
 */
export const getAllSpaceClustersChannel = getRequestChannel<void, readonly SpaceCluster[]>(
  "get-all-space-clusters-channel",
);
export const getAllSpaceClustersInjectionToken = requesterFor(
  getAllSpaceClustersChannel,
  "get-all-space-clusters-injection-token",
);

/**
 * Answers with the config as text, not as a parsed object.
 */
export const getDemoClusterConfigChannel = getRequestChannel<void, string>(
  "get-demo-cluster-config-channel",
);
export const getDemoClusterConfigInjectionToken = requesterFor(
  getDemoClusterConfigChannel,
  "get-demo-cluster-config-injection-token",
);
