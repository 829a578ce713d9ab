import type { IComputedValue } from "mobx";
import type { Action } from "#account/permissions/contracts.ts";
import type { Invitation, Space } from "#account/platform/contracts.ts";
import type { PlatformUser } from "#core/account/contracts.ts";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Result } from "#core/utilities/results/result.ts";
import { getDropDownMenuKind } from "#ui/components/drop-down-menu/contracts.ts";

/** A space as its views know it. */
export type ShownSpace = Space & {
  readonly displayName?: string;
  readonly description?: string;
};

/** What the tree calls it, too. */
export const getTitleOfSpace = ({ displayName, name }: ShownSpace): string => displayName || name;

export type ShownInvitation = Invitation & {
  readonly createdBy?: PlatformUser;
  readonly invitedEmail?: string;
  /** By which others find a link to it. */
  readonly key?: string;
  readonly state?: string;
  /** An ISO text. Without it, the invitation stays. */
  readonly expiryTime?: string;
};

export type OfInvitation = { readonly invitation: ShownInvitation; readonly space: ShownSpace };

/** Opens from an invitation to a space that is still open. */
export const invitationMenuKind = getDropDownMenuKind<OfInvitation>()("space-invitation-menu");

export type FollowedSpace = {
  /** Nothing until the platform has answered. */
  readonly space: IComputedValue<Result<ShownSpace> | undefined>;
  readonly invitations: IComputedValue<readonly ShownInvitation[]>;
  readonly refresh: () => void;
};

/** A space that is kept up to date, by its name. */
export const followedSpaceInjectionToken = getInjectionToken2<(name: string) => FollowedSpace>({
  id: "followed-space",
  cardinality: "one",
})();

/** Whether the signed-in user may do something in a space. */
export const mayInSpaceInjectionToken =
  getServiceInjectionToken<(space: Space, action: Action) => boolean>("may-in-space");

/** Changes something in a space and reads it anew, or tells what went wrong. Gives whether it went well. */
export const changeSpaceInjectionToken =
  getServiceInjectionToken<
    (spaceName: string, failure: string, change: () => Promise<unknown>) => Promise<boolean>
  >("change-space");

/** Shows a space in a tab of its own, by its name. */
export const openSpaceInjectionToken =
  getServiceInjectionToken<(spaceName: string) => Promise<void>>("open-space");

export const openInviteDialogInjectionToken = getServiceInjectionToken<(spaceName: string) => void>(
  "open-invite-to-space-dialog",
);
