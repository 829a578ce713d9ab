/*
 * Lists the teams of a space and offers the changes that the user may make to them. The section
 * draws a block for each team, and the block asks for permissions to decide which controls it
 * shows. Adding, removing and deleting all go through the same function, which gets the name of
 * the space, a text for failure and the request to run. The blocks keep no state of their own:
 * members and choices are worked out from the space and the team at each render.
 */
import { observer } from "mobx-react";
import { Actions, canTeamInjectionToken, TeamActions } from "#account/permissions/contracts.ts";
import {
  addTeamUserInjectionToken,
  deleteTeamInjectionToken,
  removeTeamUserInjectionToken,
  type Team,
} from "#account/platform/contracts.ts";
import { ostrelIdUserIdInjectionToken } from "#core/account/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { PlainButton } from "#ui/components/buttons/action-buttons.tsx";
import { AddIcon, CloseIcon } from "#ui/components/icons/named-icons.tsx";
import { Heading } from "#ui/components/layout/headings.tsx";
import { confirmInjectionToken } from "#ui/components/modals/confirm-dialog-state.ts";
import { Select } from "#ui/components/select/select.tsx";
import { Button, Div, Span } from "#ui/elements/elements.ts";
import {
  changeSpaceInjectionToken,
  getTitleOfSpace,
  mayInSpaceInjectionToken,
  type ShownSpace,
} from "../contracts.ts";
import { openNewTeamModalInjectable } from "./new-team.tsx";
import { Section } from "./section.tsx";
import { UserChip } from "./user-chip.tsx";

type OfSpace = { readonly space: ShownSpace };

const TeamBlock = observer(({ space, team }: OfSpace & { readonly team: Team }) => {
  const canTeam = useInject(canTeamInjectionToken);
  // Without a known user id this is an empty string, so that the permission check and the
  // comparison in isRemovable have a string to work with.
  const userId = useInject(ostrelIdUserIdInjectionToken).get() ?? "";
  const change = useInject(changeSpaceInjectionToken);
  const addUser = useInject(addTeamUserInjectionToken);
  const removeUser = useInject(removeTeamUserInjectionToken);
  const deleteTeam = useInject(deleteTeamInjectionToken);
  const confirm = useInject(confirmInjectionToken);
  // The hook stands left of the && on purpose: React needs the same hooks in each render, and
  // behind the check of the kind it would be skipped for some teams. Teams of other kinds than
  // "Normal" get no button for deletion, whatever the permissions say.
  const mayDelete =
    useInject(mayInSpaceInjectionToken)(space, Actions.DeleteTeam) && team.kind === "Normal";
  // A team may come without users; it then counts as empty and shows "Nobody".
  const { id, name, users = [] } = team;
  const may = (action: (typeof TeamActions)[keyof typeof TeamActions]) =>
    canTeam({ space, userId, action, team });
  // Who owns a space would lock himself out.
  const isRemovable = (memberId: string) =>
    may(TeamActions.RemoveUser) && (team.kind !== "Owner" || memberId !== userId);
  // Members of the space who aren't in the team yet, compared by username. With a, b and c in the
  // space and b in the team, a and c are left. When nobody is left, the select isn't drawn at all.
  const others = (space.users ?? [])
    .map(({ username }) => username)
    .filter((username) => !users.some((user) => user.username === username));

  // Nothing is sent unless the dialog is confirmed. The request is passed as a function, so it
  // starts when the change is run and not while its arguments are put together.
  const remove = async () => {
    const message = `Delete the team ${name} of ${getTitleOfSpace(space)}?`;

    if (await confirm({ labelOk: "Delete", message })) {
      await change(space.name, `Deleting ${name} failed`, () => deleteTeam({ id }));
    }
  };

  // The value of the select stays null, so it offers its placeholder again after each choice, and
  // a cleared choice sends nothing. Whether a member can be removed is decided by user id, while
  // the request names him by username.
  return (
    <Div role="group" aria-label={name} $flex={{ direction: "vertical", gap: "xs" }}>
      <Div $flex={{ verticalAlign: "center", gap: "m" }} $height="4xl">
        <Heading.Subsection $flexChild>{name}</Heading.Subsection>
        {may(TeamActions.AddUser) && others.length > 0 && (
          <Div $style={{ width: 180 }}>
            <Select
              aria-label={`Add a member to ${name}`}
              placeholder="Add member..."
              options={others}
              value={null}
              onChange={(choice) =>
                choice &&
                change(space.name, `Adding ${choice.value} failed`, () =>
                  addUser({ id, username: choice.value }),
                )
              }
            />
          </Div>
        )}
        {mayDelete && <PlainButton $onClick={remove}>Delete</PlainButton>}
      </Div>
      <Div $flex={{ wrap: true, gap: "m" }}>
        {users.map((user) => (
          <Div key={user.username} $flex={{ verticalAlign: "center", gap: "xs" }}>
            <UserChip user={user} />
            {isRemovable(user.id) && (
              <Button
                aria-label={`Remove ${user.username} from ${name}`}
                $color={{ normal: "textDefault", hover: "textHighlight" }}
                $onClick={() =>
                  change(space.name, `Removing ${user.username} failed`, () =>
                    removeUser({ id, username: user.username }),
                  )
                }
              >
                <CloseIcon $size="s" />
              </Button>
            )}
          </Div>
        ))}
        {users.length === 0 && <Span $color="textMuted">Nobody</Span>}
      </Div>
    </Div>
  );
});

/**
 * A space without a list of teams gives a section with no blocks, in which the button for a new
 * team can still appear.
 */
export const TeamsSection = observer(({ space }: OfSpace) => {
  const openNewTeamModal = useInject(openNewTeamModalInjectable);
  const mayCreate = useInject(mayInSpaceInjectionToken)(space, Actions.CreateTeam);

  return (
    <Section
      id="teams"
      title="Teams"
      tools={
        mayCreate && (
          <PlainButton Icon={AddIcon} $onClick={() => openNewTeamModal(space)}>
            New Team
          </PlainButton>
        )
      }
    >
      {space.teams?.map((team) => (
        <TeamBlock key={team.id} space={space} team={team} />
      ))}
    </Section>
  );
});
