/*
 * Builds the menu of a space's row, and the button that adds a cluster to the space. Opening a
 * space and adding a cluster need only the name from the entity, so they are there at once.
 * Inviting, leaving and deleting depend on the user's rights, so they wait for the followed space
 * and render nothing until it is loaded. Leaving and deleting ask for confirmation first and then
 * make their change through the same helper, which also receives the message for a failure.
 */
import { observer } from "mobx-react";
import { Actions, getRoleInjectionToken, Roles } from "#account/permissions/contracts.ts";
import { removeSpaceUserInjectionToken } from "#account/platform/contracts.ts";
import { onEntityCreateRegistrationInjectionToken } from "#catalog/entities/contracts.ts";
import { getEntityMenuItemsInjectableBunch } from "#catalog/navigator/page/rows/contracts.ts";
import { navigatorItemDropDownMenuOrderNumbers } from "#catalog/navigator-items/contracts.ts";
import {
  ostrelIdPreferredUsernameInjectionToken,
  ostrelIdUserIdInjectionToken,
} from "#core/account/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { type Entity, entityApiVersion } from "#kube/entities/contracts.ts";
import { ostrelSpaceKind, removeSpaceChannel } from "#spaces/catalog/contracts.ts";
import { openAddClusterDialogInjectionToken } from "#spaces/cluster-dialogs/contracts.ts";
import {
  changeSpaceInjectionToken,
  followedSpaceInjectionToken,
  getTitleOfSpace,
  mayInSpaceInjectionToken,
  openInviteDialogInjectionToken,
  openSpaceInjectionToken,
  type ShownSpace,
} from "#spaces/space-view/contracts.ts";
import { DropDownMenuAction } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import { confirmInjectionToken } from "#ui/components/modals/confirm-dialog-state.ts";

/**
 * Shared by the button's registration and by the menu items, so that both apply to the same
 * entities.
 */
const spaceKind = { apiVersion: entityApiVersion, kind: ostrelSpaceKind };

type OfEntity = { readonly entity: Entity };

/** The space of a row. Nothing until the platform has told what the user may do there. */
const useSpace = ({ metadata }: Entity) => {
  // Reads an observable, so components that use this hook have to be observers; otherwise they
  // would not render again once the space arrives. A space that failed to load looks the same as
  // one still loading: undefined.
  const space = useInject(followedSpaceInjectionToken, metadata.name).space.get();

  return space?.isOk ? space.value : undefined;
};

/** The button that the folder shows while the pointer is on it. */
export const addClusterButtonInjectable = getInjectable({
  id: "add-cluster-to-space-button",
  injectionToken: onEntityCreateRegistrationInjectionToken,
  instantiate: (di) => ({
    ...spaceKind,
    tooltip: "Add cluster",
    disabledNameInput: true,
    // Uses the navigator's hook for creating entities just to open a dialog. The name input is
    // disabled because the cluster is described in the dialog, and metadata is that of the space
    // whose row was used.
    onCreate: async ({ metadata }) => di.inject(openAddClusterDialogInjectionToken)(metadata.name),
  }),
});

const OpenItem = ({ entity }: OfEntity) => {
  const openSpace = useInject(openSpaceInjectionToken);

  return (
    <DropDownMenuAction $onClick={() => openSpace(entity.metadata.name)}>Open</DropDownMenuAction>
  );
};

const AddClusterItem = ({ entity }: OfEntity) => {
  const openDialog = useInject(openAddClusterDialogInjectionToken);

  return (
    <DropDownMenuAction $onClick={() => openDialog(entity.metadata.name)}>
      Add cluster
    </DropDownMenuAction>
  );
};

/**
 * The right to invite is checked against the loaded space, and the dialog gets that space's name.
 */
const InviteItem = observer(({ entity }: OfEntity) => {
  const space = useSpace(entity);
  const may = useInject(mayInSpaceInjectionToken);
  const openDialog = useInject(openInviteDialogInjectionToken);

  return space && may(space, Actions.CreateInvitation) ? (
    <DropDownMenuAction $onClick={() => openDialog(space.name)}>Invite</DropDownMenuAction>
  ) : null;
});

/**
 * Removes the signed-in user from the space by username, whereas the menu item finds the role by
 * user id.
 */
export const leaveSpaceInjectable = make("leave-space", (di) => async (space: ShownSpace) => {
  const { name } = space;
  // Read before the question is asked. Without a username the && stops there: no dialog appears
  // and no request is sent, as there is nobody to name in it.
  const username = di.inject(ostrelIdPreferredUsernameInjectionToken).get();
  const isSure =
    username &&
    (await di.inject(confirmInjectionToken)({
      labelOk: "Leave",
      message: `Leave the space ${getTitleOfSpace(space)}? Its clusters are gone for you then.`,
    }));

  if (isSure) {
    // The request is passed as a function, so it starts only when the helper calls it.
    await di.inject(changeSpaceInjectionToken)(name, "Leaving the space failed", () =>
      di.inject(removeSpaceUserInjectionToken)({ name, username }),
    );
  }
});

/**
 * Shown only for a space with teams in which the user's role is Admin or Member. The cast to
 * string[] lets includes take the role whatever its declared type, and any other role gets no
 * entry.
 */
const LeaveItem = observer(({ entity }: OfEntity) => {
  const space = useSpace(entity);
  const getRole = useInject(getRoleInjectionToken);
  // Signed out, the user id becomes an empty string, so getRole always receives a string.
  const userId = useInject(ostrelIdUserIdInjectionToken).get() ?? "";
  const leave = useInject(leaveSpaceInjectable);
  // Somebody has to own it.
  const mayLeave =
    space?.teams && ([Roles.Admin, Roles.Member] as string[]).includes(getRole({ space, userId }));

  return mayLeave ? (
    <DropDownMenuAction $onClick={() => leave(space)}>Leave</DropDownMenuAction>
  ) : null;
});

/**
 * Deletes the space for everybody in it. Unlike leaving, which calls the platform's client from
 * here, this goes over a request channel, and its handler does the removal.
 */
export const deleteSpaceInjectable = make("delete-space", (di) => async (space: ShownSpace) => {
  const spaceName = space.name;
  const isSure = await di.inject(confirmInjectionToken)({
    labelOk: "Delete",
    message: `Delete the space ${getTitleOfSpace(space)} for all of its members? Its clusters are no longer shared then.`,
  });

  if (isSure) {
    await di.inject(changeSpaceInjectionToken)(spaceName, "Deleting the space failed", () =>
      di.inject(requestFromChannelInjectionToken)(removeSpaceChannel, { spaceName }),
    );
  }
});

/**
 * Offered only where the user holds the DeleteSpace right in the loaded space; the confirmation
 * comes after the click, in deleteSpaceInjectable.
 */
const DeleteItem = observer(({ entity }: OfEntity) => {
  const space = useSpace(entity);
  const may = useInject(mayInSpaceInjectionToken);
  const remove = useInject(deleteSpaceInjectable);

  return space && may(space, Actions.DeleteSpace) ? (
    <DropDownMenuAction $onClick={() => remove(space)}>Delete</DropDownMenuAction>
  ) : null;
});

/**
 * The base number for this group of entries, to which each adds its place in the list.
 */
const { item } = navigatorItemDropDownMenuOrderNumbers;

/**
 * The order of the array is the order of the numbers: Open gets item + 0, Add cluster item + 1,
 * and Delete, the last of five, item + 4. Inserting an entry shifts those after it, so numbers
 * used elsewhere near item could then collide.
 */
export const spaceMenuItems = getEntityMenuItemsInjectableBunch(
  ...[
    { id: "open-space-menu-item", Component: OpenItem },
    { id: "add-cluster-to-space-menu-item", Component: AddClusterItem },
    { id: "invite-to-space-menu-item", Component: InviteItem },
    { id: "leave-space-menu-item", Component: LeaveItem },
    { id: "delete-space-menu-item", Component: DeleteItem },
  ].map((each, index) => ({ ...each, appliesTo: spaceKind, orderNumber: item + index })),
);
