/*
 * Lists the pending invitations of a space in a table. The rows come from the followed space,
 * which has already picked those of this space, and getColumns says how an invitation becomes
 * cells, with its menu in the last one. As the table observes that list, a new or revoked
 * invitation shows after the next answer without anything being passed in. The sorting lives in
 * the component and is gone when it unmounts.
 */
import { observer } from "mobx-react";
import { useMemo, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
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
  followedSpaceInjectionToken,
  type ShownInvitation,
  type ShownSpace,
} from "../contracts.ts";
import { InvitationMenu } from "./invitation-menu.tsx";
import { UserChip } from "./user-chip.tsx";

/**
 * The keys are the kinds that the platform uses. The invite form builds its choices from this
 * table, too, so an entry added here also becomes a way to invite.
 */
export const invitationMethodLabels = {
  directInvite: "User name",
  emailInvite: "E-mail",
  weblinkInvite: "Link",
} as const;

/**
 * An invitation without a kind gives an empty cell.
 */
const getMethod = ({ kind }: ShownInvitation) => (kind ? invitationMethodLabels[kind] : "");

/**
 * The user name wins over the e-mail. Where neither is there, the invitation isn't bound to a
 * person, which is the case for a link.
 */
const getDetails = ({ invitedUsername, invitedEmail }: ShownInvitation) =>
  invitedUsername ?? invitedEmail ?? "Everybody who has the link";

/**
 * Milliseconds since 1970 rather than the text, so that the column sorts by time:
 * "1970-01-01T00:00:01Z" gives 1000.
 */
const getExpiry = ({ expiryTime }: ShownInvitation) => (expiryTime ? Date.parse(expiryTime) : 0);

const getColumns = (space: ShownSpace): readonly ColumnDefinition<ShownInvitation>[] => [
  {
    id: "inviter",
    header: "Inviter",
    // The chip can't be compared, so the plain user name is what the column sorts by. It is
    // undefined where the inviter isn't known.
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
    // The space goes along because the menu needs it to check the permission and to name the space
    // when it revokes.
    renderValue: (invitation) => <InvitationMenu invitation={invitation} space={space} />,
    size: 40,
    enableResizing: false,
    enableDragging: false,
    // It stays in view where there is little room.
    meta: { takeOverControl: true },
  },
];

const tableKind = getTableKind<ShownInvitation>()("space-invitations");
/**
 * The height of the wrapper follows from this: three invitations give 33 * 3 + 100 = 199, and an
 * empty list gives 100, which leaves room for the message.
 */
const rowHeight = 33;

export const InvitationsTable = observer(({ space }: { readonly space: ShownSpace }) => {
  const invitations = useInject(followedSpaceInjectionToken, space.name).invitations.get();
  // The menu cells hold on to the space, so the columns have to be made anew when it changes.
  // Otherwise the permissions would be checked against an old one.
  const columns = useMemo(() => getColumns(space), [space]);
  // The sorting comes after the spread so that it replaces the initial one. Its id has to match
  // that of a column above.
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
