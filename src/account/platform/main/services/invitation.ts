import type { Invitation } from "#account/platform/contracts.ts";
import {
  EmailMissingException,
  ForbiddenException,
  InvalidEmailDomainException,
  NotFoundException,
  PastExpiryException,
  PendingInvitationException,
  SpaceNotFoundException,
  UserAlreadyExistsException,
} from "#account/platform-errors/contracts.ts";
import { createService, get, patch, post } from "../requests.ts";
import { getMessage, type StatusMap } from "../throw-expected.ts";

const noInvitation: StatusMap = { 404: () => new NotFoundException() };

export class InvitationService extends createService({
  getOne: ({ id, queryString }: { readonly id: string; readonly queryString?: string }) => {
    const operation = get<Invitation>`/invitations/${id}`;

    return {
      ...operation,
      path: queryString ? `${operation.path}?${queryString}` : operation.path,
      errors: noInvitation,
    };
  },
  getOneByKey: ({ key }: { readonly key: string }) => ({
    ...get<Invitation>`/invitations/by-key/${key}`,
    errors: noInvitation,
  }),
  getMany: () => ({ ...get<readonly Invitation[]>`/invitations`, errors: "direct" }),
  createOne: (invitation: Partial<Invitation>) => ({
    ...post<Invitation>`/invitations`,
    body: invitation,
    errors: {
      404: () => new SpaceNotFoundException(`id: ${invitation.spaceId}`),
      422: (response) => {
        const message = getMessage(response) ?? "";

        if (message.includes("is already in space")) {
          return new UserAlreadyExistsException(invitation.invitedUsername);
        }

        if (message.includes("pending invitation")) {
          return new PendingInvitationException(invitation.invitedUsername);
        }

        return message.includes("email missing")
          ? new EmailMissingException()
          : new PastExpiryException();
      },
    },
  }),
  updateOne: (invitation: Partial<Invitation> & { readonly id: string }) => ({
    ...patch<Invitation>`/invitations/${invitation.id}`,
    body: invitation,
    errors: {
      403: (response) => {
        const message = getMessage(response);

        return message?.includes("your email address domain")
          ? new InvalidEmailDomainException(message)
          : new ForbiddenException(message);
      },
    },
  }),
}) {}
