/*
 * Offers what can be done with an open invitation: copying its link and taking it back.
 * InvitationMenu asks mayRevokeInjectable first and draws nothing when the answer is no. Otherwise
 * its button opens the menu of invitationMenuKind and hands the space and the invitation over as
 * data. The menu items are registered under that same kind and read that data, so a further action
 * needs a new item here and no change to the button.
 */
import { observer } from "mobx-react";
import { ostrelPlatformConfigInjectionToken } from "#account/contracts.ts";
import { Actions, canSpaceInjectionToken } from "#account/permissions/contracts.ts";
import { updateInvitationInjectionToken } from "#account/platform/contracts.ts";
import { ostrelIdUserIdInjectionToken } from "#core/account/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { copyToClipboardInjectionToken } from "#core/desktop-operations/contracts.ts";
import { MoreButton } from "#ui/components/buttons/action-buttons.tsx";
import {
  dropDownMenu,
  getDropDownMenuItemInjectableBunch,
  getDropDownMenuKindInjectableBunch,
} from "#ui/components/drop-down-menu/contracts.ts";
import { DropDownMenuAction } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import {
  changeSpaceInjectionToken,
  invitationMenuKind,
  type OfInvitation,
  type ShownInvitation,
  type ShownSpace,
} from "../contracts.ts";

/** The address of the platform's page where somebody can accept an invitation. */
export const getInvitationLinkInjectable = make(
  "get-space-invitation-link",
  (di) =>
    ({ id, key }: ShownInvitation): string => {
      const { frontendURL } = di.inject(ostrelPlatformConfigInjectionToken);

      // The id stands in for a missing key. Encoding keeps the value within one part of the path:
      // a key "a/b" becomes "a%2Fb" instead of opening a deeper path.
      return `${frontendURL}/invitations/${encodeURIComponent(key ?? id)}`;
    },
);

export const invitationMenu = getDropDownMenuKindInjectableBunch({
  id: "space-invitation-menu-kind",
  kind: invitationMenuKind,
  description: "Opens from an invitation to a space that is still open.",
});

export const copyInvitationLinkMenuItem = getDropDownMenuItemInjectableBunch({
  id: "copy-space-invitation-link-menu-item",
  kind: invitationMenuKind,
  orderNumber: 10,
  Component: ({ data: { invitation } }: { readonly data: OfInvitation }) => {
    const copy = useInject(copyToClipboardInjectionToken);
    const getLink = useInject(getInvitationLinkInjectable);

    // An invitation by user name or e-mail has no link to hand out, so its menu shows just Revoke.
    return invitation.kind === "weblinkInvite" ? (
      <DropDownMenuAction $onClick={() => copy(getLink(invitation))}>Copy link</DropDownMenuAction>
    ) : null;
  },
});

export const revokeInvitationMenuItem = getDropDownMenuItemInjectableBunch({
  id: "revoke-space-invitation-menu-item",
  kind: invitationMenuKind,
  orderNumber: 20,
  Component: ({ data: { invitation, space } }: { readonly data: OfInvitation }) => {
    const change = useInject(changeSpaceInjectionToken);
    const update = useInject(updateInvitationInjectionToken);

    // Revoking sets a state and deletes nothing. The table lists pending invitations, so the row
    // goes away once the invitations are loaded anew.
    return (
      <DropDownMenuAction
        $onClick={() =>
          change(space.name, "Revoking the invitation failed", () =>
            update({ id: invitation.id, state: "revoked" }),
          )
        }
      >
        Revoke
      </DropDownMenuAction>
    );
  },
});

/** Whether the signed-in user may take an invitation back. */
export const mayRevokeInjectable = make("may-revoke-space-invitation", (di) => {
  const can = di.inject(canSpaceInjectionToken);
  const signedInUserId = di.inject(ostrelIdUserIdInjectionToken);

  // The user is read on each call and not when the function is made, so an observer that calls it
  // follows signing in and out.
  return (space: ShownSpace, { createdById }: ShownInvitation): boolean => {
    const userId = signedInUserId.get();

    // Whoever made the invitation may revoke it without the permission being asked for. The test
    // for undefined has to come first: with nobody signed in, an invitation without createdById
    // would otherwise match, as undefined equals undefined.
    return (
      userId !== undefined &&
      (createdById === userId || can({ space, userId, action: Actions.RevokeInvitation }))
    );
  };
});

/** The actions on an invitation, for whoever may take it back. */
export const InvitationMenu = observer((data: OfInvitation) =>
  useInject(mayRevokeInjectable)(data.space, data.invitation) ? (
    <MoreButton
      aria-label="Actions for the invitation"
      $dropDownMenu={dropDownMenu(invitationMenuKind, { data })}
    />
  ) : null,
);
