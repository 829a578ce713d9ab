/*
 * Reads and sets a user's role in a space, translating between the `Role` values used here and the
 * platform's names. Requests translate through `platformNames`, answers go back through `toRole`,
 * and failures are told apart by the text of the platform's message.
 */
import { type Role, Roles } from "#account/permissions/contracts.ts";
import {
  InternalServerException,
  InvalidRoleException,
  NotFoundException,
  RoleAlreadyAssignedException,
  SpaceNotFoundException,
  UnprocessableEntityException,
  UserNameNotFoundException,
} from "#account/platform-errors/contracts.ts";
import { createService, get, patch, saying } from "../requests.ts";
import { getMessage, type PlatformErrorResponse } from "../throw-expected.ts";

const platformNames: Partial<Record<Role, string>> = {
  [Roles.Owner]: "Owner",
  [Roles.Admin]: "Admin",
  [Roles.Member]: "Normal",
};

/**
 * Searches the table backwards: "Normal" gives `Roles.Member`. A name that is missing or not in
 * the table gives an undefined role, not an error.
 */
const toRole = ({ role }: { readonly role?: string }) => ({
  role: (Object.keys(platformNames) as Role[]).find((each) => platformNames[each] === role),
});

export const getNotFoundException = (
  response: PlatformErrorResponse | undefined,
  username: string,
): NotFoundException => {
  // Without a response nothing shows whether the space or the user is missing, so the general
  // exception is used.
  if (!response) {
    return new NotFoundException();
  }

  return getMessage(response)?.includes("Space not found")
    ? new SpaceNotFoundException()
    : new UserNameNotFoundException(username);
};

/** The roles of users in spaces, which the platform calls otherwise. */
export class UserRolesService extends createService({
  getUserSpaceRole: (spaceName: string, username: string) => ({
    ...get`/spaces/${spaceName}/users/${username}/role`,
    errors: { 404: (response) => getNotFoundException(response, username) },
    toAnswer: toRole,
  }),
  setUserRole: (spaceName: string, username: string, role: Role) => ({
    ...patch`/spaces/${spaceName}/users/${username}/role`,
    body: { role: platformNames[role] },
    errors: {
      404: (response) => getNotFoundException(response, username),
      // One status covers several causes, so the message decides; a missing or unfamiliar message
      // ends in the general UnprocessableEntityException.
      422: (response) => {
        const message = getMessage(response);

        if (message?.includes("Role should be")) {
          return new InvalidRoleException(role);
        }

        return message?.includes("User is already assign")
          ? new RoleAlreadyAssignedException(role, username)
          : new UnprocessableEntityException();
      },
      500: saying(InternalServerException),
    },
    toAnswer: toRole,
  }),
}) {}
