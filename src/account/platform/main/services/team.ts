import type { NewTeam, Team } from "#account/platform/contracts.ts";
import {
  CantRemoveLastTeamUser,
  SpaceNotFoundException,
  UserNameNotFoundException,
} from "#account/platform-errors/contracts.ts";
import { createService, get, nothing, post, remove } from "../requests.ts";
import { getMessage } from "../throw-expected.ts";

type TeamId = { readonly id: string };
type TeamUser = TeamId & { readonly username: string };

export class TeamService extends createService({
  getOne: ({ id }: TeamId) => ({ ...get<Team>`/teams/${id}`, errors: "direct" }),
  getMany: () => ({ ...get<readonly Team[]>`/teams`, errors: "direct" }),
  createOne: ({ team }: { readonly team: NewTeam }) => ({
    ...post<Team>`/teams`,
    body: team,
    errors: "direct",
  }),
  deleteOne: ({ id }: TeamId) => ({ ...remove`/teams/${id}`, ...nothing, errors: "direct" }),
  addUser: ({ username, id }: TeamUser) => ({
    ...post`/teams/${id}/users`,
    body: { username },
    errors: "direct",
  }),
  removeUser: ({ username, id }: TeamUser) => ({
    ...remove`/teams/${id}/users/${username}`,
    errors: {
      404: (response) =>
        getMessage(response)?.includes("Space not found")
          ? new SpaceNotFoundException()
          : new UserNameNotFoundException(username),
      422: () => new CantRemoveLastTeamUser(),
    },
  }),
}) {}
