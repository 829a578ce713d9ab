import {
  BadRequestException,
  ForbiddenException,
  NotFoundException,
  OstrelSDKException,
  TokenNotFoundException,
  TooManyRequestException,
  UnauthorizedException,
  UnprocessableEntityException,
  UserNameNotFoundException,
  UsernameAlreadyExistsException,
} from "#account/platform-errors/contracts.ts";
import type { PlatformUser } from "#core/account/contracts.ts";
import { decodeJwt } from "#core/utilities/parsers/jwt.ts";
import { isString } from "#core/utilities/values/guards.ts";
import {
  createService,
  get,
  getOwnUsername,
  nothing,
  type Operation,
  patch,
  perform,
  post,
  put,
  remove,
  saying,
} from "../requests.ts";
import { getMessage, type StatusMap } from "../throw-expected.ts";

const withQuery = <Answer>(operation: Operation<Answer>, queryString?: string) => ({
  ...operation,
  path: queryString ? `${operation.path}?${queryString}` : operation.path,
});

const noUser = (username: string): StatusMap => ({
  404: () => new NotFoundException(`User ${username} not found`),
});

const getOne = ({ username }: { readonly username: string }, queryString?: string) => ({
  ...withQuery(get<PlatformUser>`/users/${username}`, queryString),
  errors: noUser(username),
});

const operationsOnUsers = {
  getOne,
  getMany: (queryString?: string) => withQuery(get<readonly PlatformUser[]>`/users`, queryString),
  updateOne: (username: string, changes: object) => ({
    ...patch<PlatformUser>`/users/${username}`,
    body: changes,
    errors: {
      ...noUser(username),
      403: () => new ForbiddenException(`Modification of user ${username} is forbidden`),
      409: () => new UsernameAlreadyExistsException(),
    },
  }),
  resetPassword: (username: string, password: string) => ({
    ...put`/users/${username}/reset-password`,
    ...nothing,
    body: { password },
    errors: noUser(username),
  }),
  deleteOne: (username: string) => ({
    ...remove`/users/${username}`,
    ...nothing,
    errors: {
      500: (response): Error => {
        const message = getMessage(response);

        if (message?.includes("Token")) {
          return new TokenNotFoundException();
        }

        return message?.includes("User")
          ? new UserNameNotFoundException(username)
          : new OstrelSDKException(
              500,
              `Unexpected exception [Ostrel Platform SDK]: ${message}`,
              response,
            );
      },
      404: () => new UserNameNotFoundException(username),
      422: saying(UnprocessableEntityException),
    } satisfies StatusMap,
  }),
  getAvatar: (username: string) => ({
    ...get`/users/${username}/avatar`,
    options: { responseType: "arraybuffer" },
    errors: { 404: saying(NotFoundException) },
    toAnswer: (bytes: Uint8Array) => Buffer.from(bytes).toString("base64"),
  }),
  getAuthMethod: (username: string, invitationId?: string) => ({
    ...withQuery(
      get`/users/${username}/auth-method`,
      invitationId && `invitationId=${encodeURIComponent(invitationId)}`,
    ),
    errors: { 404: saying(NotFoundException) },
  }),
};

const badRequest = { 400: saying(BadRequestException) };
const unauthorized = { 401: saying(UnauthorizedException) };
const forbidden = { 403: saying(ForbiddenException) };
const notFound = { 404: saying(NotFoundException) };
const unprocessable = { 422: saying(UnprocessableEntityException) };
const tooMany = { 429: saying(TooManyRequestException) };

const changeOfEmails = { ...badRequest, ...unauthorized, ...unprocessable };
const ownSettings = { ...unauthorized, 403: saying(UnauthorizedException), ...notFound };

type File = { readonly content: Uint8Array; readonly name: string };

/** Each is given the signed-in user's name first. */
const operationsOnSelf = {
  getEmails: (me: string) => ({
    ...get`/users/${me}/emails`,
    errors: { ...unauthorized, ...notFound },
  }),
  createEmails: (me: string, emails: unknown) => ({
    ...post`/users/${me}/emails`,
    body: emails,
    errors: changeOfEmails,
  }),
  deleteEmails: (me: string, emails: unknown) => ({
    ...remove`/users/${me}/emails`,
    ...nothing,
    options: { data: emails },
    errors: changeOfEmails,
  }),
  setPrimaryEmail: (me: string, email: string) => ({
    ...patch`/users/${me}/emails`,
    ...nothing,
    body: { email },
    errors: changeOfEmails,
  }),
  sendVerificationEmail: (me: string, email: string) => ({
    ...put`/users/${me}/emails/send-verification`,
    ...nothing,
    body: { email },
    errors: { ...badRequest, ...unauthorized, ...tooMany },
  }),
  getUserLinkedAccounts: (me: string) => ({ ...get`/users/${me}/accounts`, errors: ownSettings }),
  deleteUserLinkedAccount: (me: string, accountId: string) => ({
    ...remove`/users/${me}/accounts/${accountId}`,
    errors: ownSettings,
  }),
  getUserOTPPreferences: (me: string) => ({ ...get`/users/${me}/otp`, errors: ownSettings }),
  updateUserOTPPreferences: (me: string, preferences: unknown) => ({
    ...patch`/users/${me}/otp`,
    body: preferences,
    errors: ownSettings,
  }),
  getUserCommunicationsPreferences: (me: string) => ({
    ...get`/users/${me}/communications`,
    errors: ownSettings,
  }),
  updateUserCommunicationsPreferences: (me: string, preferences: unknown) => ({
    ...patch`/users/${me}/communications`,
    body: preferences,
    errors: ownSettings,
  }),
  getUserBusinesses: (me: string) => ({ ...get`/users/${me}/businesses`, errors: ownSettings }),
  uploadAvatar: (me: string, { content, name }: File) => {
    const form = new FormData();
    form.append("avatar", new Blob([content as Uint8Array<ArrayBuffer>]), name);
    form.append("fileName", name);

    return {
      ...post`/users/${me}/avatar`,
      body: form,
      errors: {
        ...badRequest,
        413: () =>
          new BadRequestException("Image size is too big. Image size should be less than 3MB."),
        ...unauthorized,
        ...forbidden,
        ...notFound,
      },
    };
  },
  getOrganizations: (me: string) => ({
    ...get`/users/${me}/organizations`,
    errors: { ...unauthorized, ...forbidden },
  }),
  leaveOrganization: (me: string, organizationId: string) => ({
    ...remove`/users/${me}/organizations/${organizationId}`,
    ...nothing,
    errors: { ...unauthorized, ...forbidden, ...notFound, ...unprocessable },
  }),
  getInvitations: (me: string) => ({
    ...get`/users/${me}/invitations`,
    errors: { ...unauthorized, ...forbidden },
  }),
  patchInvitation: (
    me: string,
    { invitationId, invitation }: { readonly invitationId: string; readonly invitation: unknown },
  ) => ({
    ...patch`/users/${me}/invitations/${invitationId}`,
    body: invitation,
    errors: { ...badRequest, ...unauthorized, ...forbidden, ...notFound, ...unprocessable },
  }),
  deleteInvitation: (me: string, invitationId: string) => ({
    ...remove`/users/${me}/invitations/${invitationId}`,
    ...nothing,
    errors: { ...unauthorized, ...forbidden, ...notFound },
  }),
  getJoinRequests: (me: string) => ({
    ...get`/users/${me}/join-requests`,
    errors: { ...unauthorized, ...forbidden },
  }),
  createJoinRequest: (me: string, businessId: string) => ({
    ...post`/users/${me}/join-requests`,
    body: { businessId },
    errors: {
      ...badRequest,
      ...unauthorized,
      ...forbidden,
      ...notFound,
      ...unprocessable,
      ...tooMany,
    },
  }),
  patchJoinRequest: (
    me: string,
    {
      joinRequestId,
      joinRequest,
    }: { readonly joinRequestId: string; readonly joinRequest: unknown },
  ) => ({
    ...patch`/users/${me}/join-requests/${joinRequestId}`,
    body: joinRequest,
    errors: { ...badRequest, ...unauthorized, ...forbidden, ...notFound },
  }),
  getJoinCandidates: (me: string) => ({
    ...get`/users/${me}/join-candidates`,
    errors: { ...unauthorized, ...forbidden, ...tooMany },
  }),
};

/** The platform's users, and what the signed-in one may know and change of themselves. */
export class UserService extends createService(operationsOnUsers, operationsOnSelf) {
  getUsername(): Promise<string> {
    return getOwnUsername(this.ostrelPlatformClient);
  }

  async getSelf(): Promise<PlatformUser> {
    const claims = await this.ostrelPlatformClient.getDecodedAccessToken();
    const username = claims?.preferred_username;

    if (!username) {
      throw new Error(`jwt.preferred_username is ${username}`);
    }

    return this.getOne({ username });
  }

  async verifySecondaryEmail(token: string): Promise<void> {
    const { username } = decodeJwt(token);

    if (!isString(username) || !username) {
      throw new OstrelSDKException(undefined, "Invalid token");
    }

    await perform(this.ostrelPlatformClient, {
      ...post`/users/${username}/emails/verification`,
      body: { token },
      errors: changeOfEmails,
    });
  }

  getUserFullName({ firstName, lastName, fullname, username }: Partial<PlatformUser>): string {
    const names = firstName && lastName ? `${firstName} ${lastName}` : firstName;

    return names || fullname || username || "";
  }
}
