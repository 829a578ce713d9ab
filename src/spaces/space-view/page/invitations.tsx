import { observer } from "mobx-react";
import { useMemo, useState } from "react";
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
  getDropDownMenuKind,
  getDropDownMenuKindInjectableBunch,
} from "#ui/components/drop-down-menu/contracts.ts";
import { DropDownMenuAction } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import type { ColumnDefinition } from "#ui/components/table/columns.ts";
import { getTableKind } from "#ui/components/table/contracts.ts";
import { Table } from "#ui/components/table/table.tsx";
import {
  getInitialTableState,
  type TableState,
  useOnStateChangeFor,
} from "#ui/components/table/table-state.ts";
import { Div, P } from "#ui/elements/elements.ts";
import {
  changeSpaceInjectionToken,
  followedSpaceInjectionToken,
  type ShownInvitation,
  type ShownSpace,
} from "../contracts.ts";
import { UserChip } from "./user-chip.tsx";

export const invitationMethodLabels = {
  directInvite: "User name",
  emailInvite: "E-mail",
  weblinkInvite: "Link",
} as const;

const getMethod = ({ kind }: ShownInvitation) => (kind ? invitationMethodLabels[kind] : "");

const getDetails = ({ invitedUsername, invitedEmail }: ShownInvitation) =>
  invitedUsername ?? invitedEmail ?? "Everybody who has the link";

const getExpiry = ({ expiryTime }: ShownInvitation) => (expiryTime ? Date.parse(expiryTime) : 0);

/** The address of the platform's page where somebody can accept an invitation. */
export const getInvitationLinkInjectable = make(
  "get-space-invitation-link",
  (di) =>
    ({ id, key }: ShownInvitation): string => {
      const { frontendURL } = di.inject(ostrelPlatformConfigInjectionToken);

      return `${frontendURL}/invitations/${encodeURIComponent(key ?? id)}`;
    },
);

type OfInvitation = { readonly invitation: ShownInvitation; readonly space: ShownSpace };

const invitationMenuKind = getDropDownMenuKind<OfInvitation>()("space-invitation-menu");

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

  return (space: ShownSpace, { createdById }: ShownInvitation): boolean => {
    const userId = signedInUserId.get();

    return (
      userId !== undefined &&
      (createdById === userId || can({ space, userId, action: Actions.RevokeInvitation }))
    );
  };
});

const InvitationMenu = observer((data: OfInvitation) =>
  useInject(mayRevokeInjectable)(data.space, data.invitation) ? (
    <MoreButton
      aria-label="Actions for the invitation"
      $dropDownMenu={dropDownMenu(invitationMenuKind, { data })}
    />
  ) : null,
);

const getColumns = (space: ShownSpace): readonly ColumnDefinition<ShownInvitation>[] => [
  {
    id: "inviter",
    header: "Inviter",
    accessorFn: ({ createdBy }) => createdBy?.username,
    renderValue: ({ createdBy }) => <UserChip user={createdBy} />,
    size: 180,
    enableResizing: true,
  },
  {
    id: "method",
    header: "Method",
    accessorFn: getMethod,
    renderValue: getMethod,
    size: 120,
    enableResizing: true,
  },
  { id: "details", header: "Details", renderValue: getDetails, size: 200, enableResizing: true },
  {
    id: "expires",
    header: "Expires",
    accessorFn: getExpiry,
    renderValue: ({ expiryTime }) =>
      expiryTime ? new Date(expiryTime).toLocaleDateString() : "Never",
    size: 100,
    enableResizing: true,
  },
  {
    id: "menu",
    renderValue: (invitation) => <InvitationMenu invitation={invitation} space={space} />,
    size: 40,
    enableResizing: false,
    enableDragging: false,
  },
];

const tableKind = getTableKind<ShownInvitation>()("space-invitations");
const rowHeight = 33;

export const InvitationsTable = observer(({ space }: { readonly space: ShownSpace }) => {
  const invitations = useInject(followedSpaceInjectionToken, space.name).invitations.get();
  const columns = useMemo(() => getColumns(space), [space]);
  const [state, setState] = useState<TableState>(() => ({
    ...getInitialTableState(),
    sorting: [{ id: "expires", desc: false }],
  }));

  return (
    <Div
      $flex={{ direction: "vertical" }}
      $style={{ height: rowHeight * invitations.length + 100 }}
    >
      <Table
        id={tableKind}
        columns={columns}
        data={invitations}
        getRowId={({ id }) => id}
        resizableColumnId="details"
        rowsAreActivatable={false}
        noItems={<P $padding="xs">Nobody is invited now.</P>}
        state={state}
        onStateChange={useOnStateChangeFor(state, setState)}
      />
    </Div>
  );
});
