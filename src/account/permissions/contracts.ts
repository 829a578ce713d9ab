/*
 * Decides what a user may do with a space, its teams, invitations and clusters, from nothing but
 * the facts passed in. Each check turns the user into a single role through getRole and weighs the
 * action against it; canTeam passes through canSpace before its own rules. A space without its
 * teams makes getRole throw, and the checks with it, so the teams must be loaded before asking.
 * The tokens at the end let other code ask without holding the class.
 */
import type { teamEntityKinds } from "#account/platform-errors/contracts.ts";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";

// Who may do what in a space. The platform has the last word: these rules spare users what it would refuse.

export const Roles = { Admin: "Admin", Owner: "Owner", Member: "Member", None: "None" } as const;
/**
 * Keys and values are the same words, so the type taken from the keys fits the values too.
 */
export type Role = keyof typeof Roles;

/**
 * The numbers overlap with those of the other two tables: 0 is DeleteSpace here, but
 * AccessK8sCluster and AddUser there. The compiler accepts one for the other, so take the table
 * that belongs to the method.
 */
export const Actions = {
  DeleteSpace: 0,
  PatchSpace: 1,
  RenameSpace: 2,
  CreateInvitation: 3,
  PatchInvitation: 4,
  RevokeInvitation: 5,
  AddInvitationDomain: 6,
  DeleteInvitationDomain: 7,
  CreateTeam: 8,
  DeleteTeam: 9,
  PatchTeam: 10,
} as const;
export type Action = (typeof Actions)[keyof typeof Actions];

export const K8sClusterActions = {
  AccessK8sCluster: 0,
  PatchK8sCluster: 1,
  DeleteK8sCluster: 2,
} as const;
type K8sClusterAction = (typeof K8sClusterActions)[keyof typeof K8sClusterActions];

export const TeamActions = { AddUser: 0, RemoveUser: 1 } as const;
export type TeamAction = (typeof TeamActions)[keyof typeof TeamActions];

export const spaceKinds = ["Personal", "Team"] as const;

type Member = { readonly id: string };

export type TeamOfSpace = {
  readonly kind: (typeof teamEntityKinds)[number];
  readonly users?: readonly Member[];
};

/** The facts of a space that the rules read. */
export type RuledSpace = {
  readonly kind?: (typeof spaceKinds)[number];
  readonly teams?: readonly TeamOfSpace[];
  readonly users?: readonly Member[];
  readonly createdById?: string;
};

/** Lets members change the invitations that they made themselves. */
type InvitationCheck = {
  readonly invitationId?: string;
  readonly invitationIdsCreatedByUserId?: readonly string[];
};

/**
 * A list that is missing counts as one without the user.
 */
const lists = (users: readonly Member[] | undefined, userId: string) =>
  users?.some(({ id }) => id === userId) ?? false;

export class Permissions {
  /**
   * The highest team wins: a user in both an Owner and an Admin team is an Owner. Being in a
   * Normal team gives no role by itself; who is not among the users of the space either gets None.
   */
  getRole(space: RuledSpace, userId: string): Role {
    const { teams, users } = space;

    // Missing teams are an error and not a None, since an owner would otherwise pass for a mere
    // member. An empty list is accepted.
    if (!teams) {
      throw new Error("Could not get role for space with no teams");
    }

    const isInTeam = (kind: TeamOfSpace["kind"]) =>
      teams.some((team) => team.kind === kind && lists(team.users, userId));

    if (isInTeam("Owner")) {
      return Roles.Owner;
    }

    if (isInTeam("Admin")) {
      return Roles.Admin;
    }

    return lists(users, userId) ? Roles.Member : Roles.None;
  }

  canSpace(
    action: Action,
    space: RuledSpace,
    userId: string,
    { invitationId, invitationIdsCreatedByUserId = [] }: InvitationCheck = {},
  ): boolean {
    const role = this.getRole(space, userId);
    const isManager = role === Roles.Owner || role === Roles.Admin;
    const isPersonal = space.kind === "Personal";

    switch (action) {
      // A personal space can be neither deleted nor renamed, whatever the role.
      case Actions.DeleteSpace:
        return !isPersonal && role === Roles.Owner;
      case Actions.RenameSpace:
        return !isPersonal && isManager;
      case Actions.PatchInvitation:
      case Actions.RevokeInvitation:
        // A member whose own invitations are "i1" and "i2" may revoke "i2" but not "i3". When no
        // id is given, only managers pass.
        return (
          isManager ||
          (invitationId !== undefined && invitationIdsCreatedByUserId.includes(invitationId))
        );
      default:
        // The remaining actions of the table fall to managers. A number outside the table is
        // refused, even to an Owner.
        return isManager && Object.values(Actions).includes(action);
    }
  }

  canTeam(
    action: TeamAction,
    space: RuledSpace,
    team: TeamOfSpace,
    userId: string,
    userIdToRemove?: string,
  ): boolean {
    const isKnown =
      Object.values(TeamActions).includes(action) &&
      ["Owner", "Admin", "Normal"].includes(team.kind);

    // PatchTeam admits managers only, so below this point the user is an Owner or an Admin, and
    // for teams other than Owner that is enough.
    if (!this.canSpace(Actions.PatchTeam, space, userId) || !isKnown) {
      return false;
    }

    if (team.kind !== "Owner") {
      return true;
    }

    // A personal space stays that of its creator.
    const isOpen =
      space.kind !== "Personal" ||
      (action === TeamActions.RemoveUser && space.createdById !== userIdToRemove);

    // In a personal space created by "u1", an Owner can remove "u2" from the Owner team but not
    // "u1", and can add nobody.
    return this.getRole(space, userId) === Roles.Owner && isOpen;
  }

  canK8sCluster(
    action: K8sClusterAction,
    space: RuledSpace,
    cluster: { readonly createdById?: string },
    userId: string,
  ): boolean {
    const role = this.getRole(space, userId);

    switch (action) {
      case K8sClusterActions.AccessK8sCluster:
      case K8sClusterActions.PatchK8sCluster:
        return true;
      case K8sClusterActions.DeleteK8sCluster:
        // Who created the cluster may delete it without being a manager.
        return role === Roles.Owner || role === Roles.Admin || cluster.createdById === userId;
      default:
        // An unknown action throws here, whereas canSpace and canTeam answer false.
        throw new Error(`Unknown action ${action}`);
    }
  }

  /**
   * Passes no invitation check on, so the exception for one's own invitations does not apply.
   */
  canI(action: Action, space: RuledSpace, userId: string): boolean {
    return this.canSpace(action, space, userId);
  }
}

export const permissionsInjectionToken = getServiceInjectionToken<Permissions>("permissions");

type Question = { readonly space: RuledSpace; readonly userId: string };

export const getRoleInjectionToken =
  getServiceInjectionToken<(question: Question) => Role>("get-role");

export const canSpaceInjectionToken =
  getServiceInjectionToken<(question: Question & { readonly action: Action }) => boolean>(
    "can-space",
  );

export const canTeamInjectionToken =
  getServiceInjectionToken<
    (question: Question & { readonly action: TeamAction; readonly team: TeamOfSpace }) => boolean
  >("can-team");
