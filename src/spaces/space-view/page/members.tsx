/*
 * Lists the members of a space and lets the signed-in user change their roles or remove them.
 * rolesToGiveInjectable works out from the teams of the space which roles he can give, and each
 * row compares the member's role with these to choose between controls and plain text. Both
 * changes run through the shared change function with a message for failure. A row keeps no role
 * of its own: the select shows what the space says, so a new role appears when the space has been
 * loaded anew.
 */
import { observer } from "mobx-react";
import {
  canTeamInjectionToken,
  getRoleInjectionToken,
  type Role,
  Roles,
  TeamActions,
} from "#account/permissions/contracts.ts";
import {
  removeSpaceUserInjectionToken,
  setUserRoleInjectionToken,
} from "#account/platform/contracts.ts";
import { ostrelIdUserIdInjectionToken } from "#core/account/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { PlainButton } from "#ui/components/buttons/action-buttons.tsx";
import { confirmInjectionToken } from "#ui/components/modals/confirm-dialog-state.ts";
import { Select } from "#ui/components/select/select.tsx";
import { Div, Span } from "#ui/elements/elements.ts";
import { changeSpaceInjectionToken, getTitleOfSpace, type ShownSpace } from "../contracts.ts";
import { UserChip } from "./user-chip.tsx";

/**
 * NonNullable comes first because the list of users can be missing, and an undefined list has no
 * element type.
 */
type Member = NonNullable<ShownSpace["users"]>[number];

/** The roles that the signed-in user can give to members. */
export const rolesToGiveInjectable = make("roles-to-give-in-space", (di) => {
  const canTeam = di.inject(canTeamInjectionToken);
  const signedInUserId = di.inject(ostrelIdUserIdInjectionToken);

  // The roles come from the teams: the kind of a team other than "Normal" is taken as the name of
  // a role. It counts if the user may add people to that team.
  return (space: ShownSpace): readonly Role[] => {
    const userId = signedInUserId.get() ?? "";
    const roles = (space.teams ?? [])
      .filter(
        (team) =>
          team.kind !== "Normal" && canTeam({ space, userId, action: TeamActions.AddUser, team }),
      )
      .map(({ kind }) => kind as Role);

    // Member has no team in the filter above, so it is added by hand. Two permitted teams give
    // three choices. With none the list is empty instead of holding just Member, and by that no
    // row can be changed.
    return roles.length > 0 ? [...roles, Roles.Member] : [];
  };
});

const MemberRow = observer(
  ({ space, member }: { readonly space: ShownSpace; readonly member: Member }) => {
    const role = useInject(getRoleInjectionToken)({ space, userId: member.id });
    // Used twice: as the choices of the select, and to tell whether the member can be changed at
    // all. A member whose role isn't among them shows as text, without Remove. So someone can't
    // demote a person whose role he couldn't give.
    const roles = useInject(rolesToGiveInjectable)(space);
    const isSelf = useInject(ostrelIdUserIdInjectionToken).get() === member.id;
    const setRole = useInject(setUserRoleInjectionToken);
    const removeUser = useInject(removeSpaceUserInjectionToken);
    const change = useInject(changeSpaceInjectionToken);
    const confirm = useInject(confirmInjectionToken);
    // The requests name the member by user name, whereas the role and the test for oneself go by
    // id. The two must not be mixed up.
    const { username } = member;
    // Who owns a space would lock himself out.
    const isChangeable = !isSelf && roles.includes(role);

    // Nothing is sent unless the user confirms. A new role, by contrast, is sent as soon as it is
    // chosen.
    const remove = async () => {
      const message = `Remove ${username} from ${getTitleOfSpace(space)}?`;

      if (await confirm({ labelOk: "Remove", message })) {
        await change(space.name, `Removing ${username} failed`, () =>
          removeUser({ name: space.name, username }),
        );
      }
    };

    return (
      <Div role="listitem" $flex={{ verticalAlign: "center", gap: "m" }} $height="4xl">
        <Div $flexChild>
          <UserChip user={member} />
        </Div>
        {isChangeable ? (
          <>
            <Div $style={{ width: 140 }}>
              <Select
                aria-label={`Role of ${username}`}
                options={roles}
                value={role}
                onChange={(choice) =>
                  choice &&
                  change(space.name, `Changing the role of ${username} failed`, () =>
                    setRole({ spaceName: space.name, username, role: choice.value }),
                  )
                }
              />
            </Div>
            <PlainButton $onClick={remove}>Remove</PlainButton>
          </>
        ) : (
          <Span>{role}</Span>
        )}
      </Div>
    );
  },
);

/**
 * Where the users are missing, the list is drawn empty. The id as the key keeps a row with its
 * member when others come or go.
 */
export const MembersList = ({ space }: { readonly space: ShownSpace }) => (
  <Div role="list" aria-label="Members" $flex={{ direction: "vertical" }}>
    {space.users?.map((member) => (
      <MemberRow key={member.id} space={space} member={member} />
    ))}
  </Div>
);
