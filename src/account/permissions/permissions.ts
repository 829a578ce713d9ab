/*
 * Puts a Permissions object behind its token and offers the questions about role, space and team
 * as functions that take one object and hand its parts to the methods in their order.
 */
import { provide } from "#core/container/injectable.ts";
import {
  canSpaceInjectionToken,
  canTeamInjectionToken,
  getRoleInjectionToken,
  Permissions,
  permissionsInjectionToken,
} from "./contracts.ts";

export const permissionsInjectable = provide(permissionsInjectionToken, () => new Permissions());

export const getRoleInjectable = provide(
  getRoleInjectionToken,
  (di) =>
    ({ space, userId }) =>
      di.inject(permissionsInjectionToken).getRole(space, userId),
);

/**
 * The question has no field for invitation ids, so PatchInvitation and RevokeInvitation come out
 * true for managers only.
 */
export const canSpaceInjectable = provide(
  canSpaceInjectionToken,
  (di) =>
    ({ space, userId, action }) =>
      di.inject(permissionsInjectionToken).canSpace(action, space, userId),
);

export const canTeamInjectable = provide(
  canTeamInjectionToken,
  (di) =>
    ({ space, userId, action, team }) =>
      di.inject(permissionsInjectionToken).canTeam(action, space, team, userId),
);
