// What the platform answers in the place of what it was asked for

/** The platform has refused, or could not be asked. */
export class OstrelSDKException extends Error {
  /** The HTTP status, if there was one. */
  readonly errorCode: number | undefined;
  /** The error of the request, or what the platform has answered. */
  readonly rawException: unknown;

  /**
   * new.target is the class that was called with new, so a subclass gets its own name without
   * setting it: a ConflictException is named "ConflictException". Build steps that rename classes
   * change this name too.
   */
  constructor(errorCode: number | undefined, message: string, rawException?: unknown) {
    super(message);
    this.name = new.target.name;
    this.errorCode = errorCode;
    this.rawException = rawException;
  }
}

/**
 * Makes a new base class at each call, with the status fixed. Two classes with the same status
 * therefore stay apart under instanceof.
 */
const forStatus = (errorCode: number, defaultMessage: string) =>
  class extends OstrelSDKException {
    /**
     * The default fills in for undefined only; an empty message stays empty.
     */
    constructor(message: string = defaultMessage, rawException?: unknown) {
      super(errorCode, message, rawException);
    }
  };

export class BadRequestException extends forStatus(400, "Bad request") {}
export class UnauthorizedException extends forStatus(401, "Failed to verify authorization token") {}
export class ForbiddenException extends forStatus(403, "Forbidden") {}
export class NotFoundException extends forStatus(404, "Entity not found") {}
export class ConflictException extends forStatus(409, "Conflict") {}
export class UnprocessableEntityException extends forStatus(422, "Unprocessable entity") {}
export class TooManyRequestException extends forStatus(429, "Too many request") {}
export class InternalServerException extends forStatus(500, "Internal server error") {}
/**
 * Has the status 500 but is no InternalServerException, so a handler for that class does not catch
 * it.
 */
export class TokenNotFoundException extends forStatus(500, "Token not found") {}
export class ServiceUnavailableException extends forStatus(503, "Service unavailable") {}
/**
 * 207 is a success status in HTTP. Code that looks for an errorCode of 400 or more passes this one
 * by, though some items were not updated.
 */
export class MultiStatusException extends forStatus(207, "Failed to update some of the items") {}

/**
 * Without a name, or with an empty one, the text stands alone; with "dev" it becomes: Couldn't
 * find space "dev".
 */
const withName = (text: string, name: string | undefined) => (name ? `${text} "${name}"` : text);

/**
 * Is a NotFoundException with errorCode 404, so where both are told apart, test for this class
 * first.
 */
export class SpaceNotFoundException extends NotFoundException {
  constructor(name?: string) {
    super(withName("Couldn't find space", name));
  }
}

export class ClusterNotFoundException extends NotFoundException {
  constructor(id?: string) {
    super(withName("Couldn't find cluster", id));
  }
}

export class UserNameNotFoundException extends NotFoundException {
  constructor(username: string) {
    super(`Could not find user @${username}`);
  }
}

export class UserIdNotFoundException extends NotFoundException {
  constructor(id: string) {
    super(`Could not find user by id ${id}`);
  }
}

/**
 * Extends the base class directly, as the next three and InvalidRoleException do. They share the
 * status 422 with UnprocessableEntityException but are no instances of it, so to catch them all,
 * compare errorCode.
 */
export class SpaceNameReservedException extends OstrelSDKException {
  constructor(name: string) {
    super(422, `Space name '${name}' is already reserved, please use a different name`);
  }
}

export class SpaceHasTooManyClustersException extends OstrelSDKException {
  constructor(name: string) {
    super(422, `Space '${name}' has too many k8s clusters`);
  }
}

export class CantRemoveOwnerFromSpaceException extends OstrelSDKException {
  constructor(username: string) {
    super(422, `Cannot remove Owner '${username}' from space`);
  }
}

export class RoleAlreadyAssignedException extends OstrelSDKException {
  constructor(role: string, username: string) {
    super(422, `User '${username}' is already assigned to role ${role}`);
  }
}

/** The kinds of teams in a space. Those of the first and the last have a role of that name. */
export const teamEntityKinds = ["Admin", "Normal", "Owner"] as const;

/**
 * The message lists the kinds of teams, "Admin, Normal, Owner", and not the roles of the
 * permission rules, which have Member and None instead of Normal.
 */
export class InvalidRoleException extends OstrelSDKException {
  constructor(role: string) {
    super(422, `Role ${role} is invalid. Role should be ${teamEntityKinds.join(", ")}`);
  }
}

/**
 * Inherits its constructor, so without a message it just says "Conflict".
 */
export class UsernameAlreadyExistsException extends ConflictException {}

/**
 * Replaces the general text for 422 by its own default. The constructor takes nothing but a
 * message, so rawException stays undefined.
 */
export class CantRemoveLastTeamUser extends UnprocessableEntityException {
  constructor(message = "Can't remove last user from team") {
    super(message);
  }
}

export class PastExpiryException extends UnprocessableEntityException {
  constructor(message = "Expiry time can't be in the past") {
    super(message);
  }
}

/**
 * Lets the two messages below read well without a name: "User anna already exists in space" or
 * "User already exists in space".
 */
const userCalled = (username: string | undefined) => (username ? `User ${username}` : "User");

export class UserAlreadyExistsException extends UnprocessableEntityException {
  constructor(username?: string) {
    super(`${userCalled(username)} already exists in space`);
  }
}

export class PendingInvitationException extends UnprocessableEntityException {
  constructor(username?: string) {
    super(`${userCalled(username)} already has a pending invitation to this space`);
  }
}

export class EmailMissingException extends UnprocessableEntityException {
  constructor() {
    super("Email address is missing from invitation object");
  }
}

/**
 * A missing message is passed on as undefined, which brings in the inherited default "Forbidden".
 */
export class InvalidEmailDomainException extends ForbiddenException {
  constructor(message?: string) {
    super(message);
  }
}
