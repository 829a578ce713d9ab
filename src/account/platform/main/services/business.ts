/*
 * Turns calls about businesses, their users, invitations, hierarchy, SSO, groups and domains into
 * descriptions of HTTP requests. Each method in the table only builds an object: a tagged verb
 * gives the method and path, then `body`, `options` and `errors` are added, and the class extends
 * what `createService` makes of the table. The `errors` maps pair a status with a maker of
 * exceptions, mostly the shared ones built with `saying`. No state is kept between calls, so the
 * ids have to be passed each time.
 */
import { pick } from "es-toolkit";
import {
  BadRequestException,
  ConflictException,
  ForbiddenException,
  MultiStatusException,
  NotFoundException,
  UnauthorizedException,
  UnprocessableEntityException,
} from "#account/platform-errors/contracts.ts";
import { createService, get, nothing, patch, post, put, remove, saying } from "../requests.ts";
import type { PlatformErrorResponse } from "../throw-expected.ts";

/** Handles have 4 to 16 letters, digits and "-", which neither begins nor ends them. */
export const businessHandleValidation = /^[A-Za-z0-9][A-Za-z0-9-]{2,14}[A-Za-z0-9]$/;

export const SSOType = { SAML: "saml", OIDC: "oidc" } as const;

/**
 * Serves twice: `BusinessUpdate` derives its keys from this list, and `updateOne` and `replaceOne`
 * filter their bodies by it at run time. A key added here is therefore accepted by the compiler
 * and sent in both calls; a key left out is dropped without an error.
 */
export const allowedUpdateBusinessKeys = [
  "handle",
  "name",
  "address",
  "additionalAddress",
  "country",
  "city",
  "state",
  "zip",
  "phoneNumber",
  "websiteUrl",
  "department",
  "ssoAutoJoin",
  "autoAcceptJoinRequests",
  "emailDomainMatchingEnabled",
  "emailDomainWelcomeMessage",
] as const;

/**
 * Only the names of the keys are typed. The values are unknown, so the compiler accepts a value of
 * any type under a listed key.
 */
type BusinessUpdate = { readonly [Key in (typeof allowedUpdateBusinessKeys)[number]]?: unknown };

/** The platform refuses a record with any other key. */
export const validateUpdateBusinessKeys = (
  update: BusinessUpdate,
  allowedKeys: readonly (keyof BusinessUpdate)[],
): BusinessUpdate => pick(update, [...allowedKeys]);

const badRequest = saying(BadRequestException);
const unauthorized = saying(UnauthorizedException);
const forbidden = saying(ForbiddenException);
const notFound = saying(NotFoundException);
const conflict = saying(ConflictException);
const unprocessable = saying(UnprocessableEntityException);

/**
 * Builds the exception for a bulk update that succeeded only in part. The response or its body may
 * be absent, and the empty object then leaves both fields undefined instead of failing on the
 * destructuring.
 */
const toMultiStatusException = (response: PlatformErrorResponse | undefined) => {
  const { error, "multi-status": outcomes } = response?.body ?? {};

  // Without an error text there is nothing to tell, so the exception has no message but still
  // carries the response.
  if (!error) {
    return new MultiStatusException(undefined, response);
  }

  // When the outcomes of the single requests are missing or are not a list, they can't be counted,
  // and the error text itself becomes the message.
  if (!Array.isArray(outcomes)) {
    return new MultiStatusException(String(error), response);
  }

  // Whatever is not exactly "success" counts as failed, a missing status included. Of five
  // outcomes with three successes, two remain, and the message begins "Failed to update 2 out of 5
  // join requests".
  const failed = outcomes.filter(({ status }) => status !== "success");

  return new MultiStatusException(
    `Failed to update ${failed.length} out of ${outcomes.length} join requests. Please try again later.`,
    response,
  );
};

/**
 * Both fields are required, for updates as well as for creation.
 */
type Group = { readonly name: string; readonly role: string };

/** The organisations that group the platform's users. Some statuses mean something else than they say. */
export class BusinessService extends createService({
  getMany: () => ({ ...get`/businesses`, errors: { 403: forbidden } }),
  getOne: (id: string) => ({
    ...get`/businesses/${id}`,
    errors: { 404: notFound, 403: forbidden },
  }),
  // Keys absent from `update` stay absent from the body, so a partial update mentions only what
  // the caller passed. A 409 becomes a ForbiddenException here, so callers can't tell it from a
  // 403 by the class.
  updateOne: (id: string, update: BusinessUpdate) => ({
    ...patch`/businesses/${id}`,
    body: validateUpdateBusinessKeys(update, allowedUpdateBusinessKeys),
    errors: {
      400: badRequest,
      422: unprocessable,
      401: unauthorized,
      403: forbidden,
      409: forbidden,
    },
  }),
  // Uses the same key filter as `updateOne`, but maps no 422; a handler written for the
  // UnprocessableEntityException of `updateOne` has no counterpart here.
  replaceOne: (id: string, business: BusinessUpdate) => ({
    ...put`/businesses/${id}`,
    body: validateUpdateBusinessKeys(business, allowedUpdateBusinessKeys),
    errors: { 400: badRequest, 401: unauthorized, 403: forbidden, 409: forbidden },
  }),
  deleteOne: (id: string) => ({
    ...remove`/businesses/${id}`,
    ...nothing,
    errors: { 403: forbidden, 404: notFound },
  }),

  getUsers: (id: string) => ({
    ...get`/businesses/${id}/users`,
    errors: { 404: notFound, 403: forbidden },
  }),
  // A 422 is reported like a 404, so callers need to handle only one exception for a user who
  // can't be removed because nothing matches.
  deleteBusinessUser: (id: string, userId: string) => ({
    ...remove`/businesses/${id}/users/${userId}`,
    ...nothing,
    errors: { 403: forbidden, 404: notFound, 422: notFound },
  }),
  // A 401 becomes an UnprocessableEntityException here, unlike in `updateOne`. Code that reacts to
  // UnauthorizedException, for instance by asking for a new sign-in, won't be triggered by this
  // call.
  changeBusinessUserRole: (id: string, userId: string, role: string) => ({
    ...patch`/businesses/${id}/users/${userId}`,
    body: { role },
    errors: { 400: badRequest, 401: unprocessable, 403: forbidden },
  }),
  getInvitations: (id: string) => ({
    ...get`/businesses/${id}/invitations`,
    errors: { 403: forbidden },
  }),
  getOneInvitation: (id: string, invitationId: string) => ({
    ...get`/businesses/${id}/invitations/${invitationId}`,
    errors: { 401: unauthorized, 403: forbidden, 404: notFound },
  }),
  // The default role applies when the argument is omitted or undefined; an empty string would be
  // sent as it is.
  createInvitation: (id: string, email: string, role = "Member") => ({
    ...post`/businesses/${id}/invitations`,
    body: { email, role },
    errors: {
      400: badRequest,
      409: conflict,
      422: unprocessable,
      404: notFound,
      403: forbidden,
    },
  }),
  // Accepting is a change of state on the invitation, so the body is fixed and the caller chooses
  // only which invitation it concerns.
  acceptInvitation: (id: string, invitationId: string) => ({
    ...patch`/businesses/${id}/invitations/${invitationId}`,
    body: { state: "active" },
    errors: { 400: badRequest, 422: unprocessable, 404: notFound, 403: forbidden },
  }),
  deleteInvitation: (id: string, invitationId: string) => ({
    ...remove`/businesses/${id}/invitations/${invitationId}`,
    errors: { 400: badRequest, 404: notFound, 403: forbidden },
  }),

  getChildren: (id: string) => ({
    ...get`/businesses/${id}/businesses`,
    errors: { 403: forbidden, 404: notFound },
  }),
  removeAllChildren: (id: string) => ({
    ...remove`/businesses/${id}/businesses`,
    ...nothing,
    errors: { 403: forbidden, 404: notFound },
  }),
  removeOneChild: (id: string, childId: string) => ({
    ...remove`/businesses/${id}/businesses/${childId}`,
    errors: { 401: unauthorized, 403: forbidden, 404: notFound },
  }),
  getParent: (id: string) => ({
    ...get`/businesses/${id}/parent`,
    errors: { 403: forbidden, 404: notFound },
  }),
  removeParent: (id: string) => ({
    ...remove`/businesses/${id}/parent`,
    ...nothing,
    errors: { 400: badRequest, 404: notFound },
  }),
  // An expiry time that is undefined, null, zero or an empty string is left out, and the body is
  // then an empty object rather than missing.
  createChildInvitation: (id: string, expiryTime?: unknown) => ({
    ...post`/businesses/${id}/hierarchies/invitations`,
    body: expiryTime ? { expiryTime } : {},
    errors: { 403: forbidden, 409: conflict, 422: unprocessable },
  }),
  getManyChildrenInvitation: (id: string) => ({
    ...get`/businesses/${id}/hierarchies/invitations`,
    errors: { 403: forbidden },
  }),
  // The path holds no business id: the token alone selects the invitation, and it travels in
  // `params` instead of the path.
  getOneChildrenInvitationByToken: (token: string) => ({
    ...get`/businesses/hierarchies/invitations`,
    options: { params: { token } },
    errors: { 404: notFound, 403: forbidden },
  }),
  // Addresses one invitation by its id in the path, whereas `acceptChildInvitation` identifies it
  // by the token in the body.
  updateOneChildInvitation: (id: string, invitationId: string, state: string) => ({
    ...patch`/businesses/${id}/hierarchies/invitations/${invitationId}`,
    body: { state },
    errors: { 401: unauthorized, 404: notFound, 403: forbidden, 422: unprocessable },
  }),
  // The state comes from the caller and is sent unchanged, so the call accepts only if the caller
  // passes the state that means so. The path ends at the collection because the token in the body
  // picks the invitation.
  acceptChildInvitation: (id: string, state: string, token: string) => ({
    ...patch`/businesses/${id}/hierarchies/invitations`,
    body: { state, token },
    errors: {
      400: badRequest,
      403: forbidden,
      404: notFound,
      409: conflict,
      422: unprocessable,
    },
  }),

  // Both messages are composed here from the id, and the response is ignored, so the platform's
  // own wording doesn't reach the caller.
  getBusinessSSO: (id: string) => ({
    ...get`/businesses/${id}/sso`,
    errors: {
      404: () => new NotFoundException(`Business ${id} not found`),
      403: () => new ForbiddenException(`Getting the SSO for ${id} is forbidden`),
    },
  }),
  // The settings are sent as received, with no key filter like the one for businesses. The 409 is
  // mapped here but not in `updateBusinessSSO`.
  createBusinessSSO: (id: string, sso: unknown) => ({
    ...post`/businesses/${id}/sso`,
    body: sso,
    errors: {
      403: forbidden,
      400: badRequest,
      404: notFound,
      409: conflict,
      422: unprocessable,
    },
  }),
  updateBusinessSSO: (id: string, sso: unknown) => ({
    ...put`/businesses/${id}/sso`,
    body: sso,
    errors: { 403: forbidden, 400: badRequest, 404: notFound, 422: unprocessable },
  }),
  removeBusinessSSO: (id: string) => ({
    ...remove`/businesses/${id}/sso`,
    ...nothing,
    errors: { 400: badRequest, 403: forbidden, 404: notFound },
  }),
  // Both 400 and 422 end as a BadRequestException, so the two can't be told apart by class.
  sendBusinessSSOActivationEmail: (id: string) => ({
    ...post`/businesses/${id}/sso/activation-email`,
    ...nothing,
    errors: { 403: forbidden, 400: badRequest, 422: badRequest, 404: notFound },
  }),
  getBusinessFeatures: (id: string) => ({
    ...get`/businesses/${id}/features`,
    errors: { 404: notFound, 403: forbidden },
  }),
  updateBusinessFeatures: (id: string, features: unknown) => ({
    ...put`/businesses/${id}/features`,
    body: features,
    errors: { 401: unauthorized, 404: notFound, 403: forbidden, 422: unprocessable },
  }),

  getBusinessJoinRequests: (id: string) => ({
    ...get`/businesses/${id}/join-requests`,
    errors: { 403: forbidden },
  }),
  updateBusinessJoinRequest: (id: string, joinRequestId: string, state: string) => ({
    ...patch`/businesses/${id}/join-requests/${joinRequestId}`,
    body: { state },
    errors: { 403: forbidden, 404: notFound, 422: unprocessable },
  }),
  // HTTP counts 207 among the successes, yet it has an entry here because its body can report
  // failures of single requests. `toMultiStatusException` words them, while the other statuses
  // concern the call as a whole.
  updateBusinessJoinRequests: (id: string, updates: unknown) => ({
    ...patch`/businesses/${id}/join-requests`,
    body: updates,
    errors: {
      207: toMultiStatusException,
      403: forbidden,
      404: notFound,
      422: unprocessable,
    },
  }),
  // Sends no body; the business in the path is all that this method tells about the request.
  createBusinessJoinRequest: (id: string) => ({
    ...post`/businesses/${id}/join-requests`,
    errors: { 403: forbidden, 409: conflict, 422: unprocessable },
  }),
  getBusinessSCIMTokens: (id: string) => ({
    ...get`/businesses/${id}/scimtokens`,
    errors: { 403: forbidden },
  }),
  createBusinessSCIMToken: (id: string) => ({
    ...post`/businesses/${id}/scimtokens`,
    errors: { 403: forbidden },
  }),
  deleteBusinessSCIMToken: (id: string, tokenId: string) => ({
    ...remove`/businesses/${id}/scimtokens/${tokenId}`,
    ...nothing,
    errors: { 400: badRequest, 403: forbidden, 404: notFound },
  }),

  getGroups: (id: string) => ({
    ...get`/businesses/${id}/groups`,
    errors: { 403: forbidden, 404: notFound, 422: unprocessable },
  }),
  // Picks out the two fields, so further properties of the object passed in are not sent.
  createGroup: (id: string, { name, role }: Group) => ({
    ...post`/businesses/${id}/groups`,
    body: { name, role },
    errors: { 400: badRequest, 403: forbidden, 404: notFound, 422: unprocessable },
  }),
  // Although this is a PATCH, name and role are both sent. To rename a group, pass its current
  // role along with the new name.
  updateGroup: (id: string, groupId: string, { name, role }: Group) => ({
    ...patch`/businesses/${id}/groups/${groupId}`,
    body: { name, role },
    errors: { 400: badRequest, 403: forbidden, 404: notFound, 422: unprocessable },
  }),
  deleteGroup: (id: string, groupId: string) => ({
    ...remove`/businesses/${id}/groups/${groupId}`,
    ...nothing,
    errors: { 400: badRequest, 403: forbidden, 404: notFound, 422: unprocessable },
  }),
  // The default object lets callers omit the filter. An undefined or empty status spreads nothing,
  // so the request gets no `options` at all; a status of "pending" gives `{ params: { status:
  // "pending" } }`.
  getAllManagedDomains: (id: string, { status }: { readonly status?: string } = {}) => ({
    ...get`/businesses/${id}/managed-domains`,
    ...(status && { options: { params: { status } } }),
    errors: { 400: badRequest, 404: notFound, 403: forbidden },
  }),
  getManagedDomain: (id: string, domainId: string) => ({
    ...get`/businesses/${id}/managed-domains/${domainId}`,
    errors: { 400: badRequest, 403: forbidden, 404: notFound },
  }),
  createManagedDomain: (id: string, domain: unknown) => ({
    ...post`/businesses/${id}/managed-domains`,
    body: domain,
    errors: { 400: badRequest, 403: forbidden, 404: notFound, 409: conflict },
  }),
  updateManagedDomain: (id: string, domainId: string, update: unknown) => ({
    ...patch`/businesses/${id}/managed-domains/${domainId}`,
    body: update,
    errors: { 400: badRequest, 403: forbidden, 404: notFound, 409: conflict },
  }),
  // A deletion can also end in a conflict here, unlike the other deletions in this table.
  deleteManagedDomain: (id: string, domainId: string) => ({
    ...remove`/businesses/${id}/managed-domains/${domainId}`,
    ...nothing,
    errors: { 400: badRequest, 403: forbidden, 404: notFound, 409: conflict },
  }),
  // The filters are passed on unchanged and are required; a caller without any passes an empty
  // object.
  getBusinessAuditLogs: (id: string, params: Readonly<Record<string, unknown>>) => ({
    ...get`/businesses/${id}/audit-logs`,
    options: { params },
    errors: { 400: badRequest, 403: forbidden, 404: notFound },
  }),
}) {}
