/*
 * Answers the platform's API from plain objects in memory. A table maps a method and a path
 * pattern to a function that takes the call and returns what to answer, or throws an ApiError with
 * a status. The routes change the records in place, so that a change is seen by the next call and
 * by whoever else holds the same records. What clusters need for their connection, tokens and
 * secrets, comes from the relay, which is also told when a cluster is deleted.
 */
import { randomUUID } from "node:crypto";
import { drawAvatar, type Person } from "./people.ts";
import type { Relay } from "./relay.ts";

/** A refusal as the platform words it. */
export class ApiError extends Error {
  /**
   * In the routes below 404 stands for what cannot be found, and 422 for a name or a member that
   * is there already.
   */
  readonly status: number;

  constructor(status: number, message: string) {
    super(message);
    this.status = status;
  }
}

export type ApiCall = {
  readonly user: Person;
  /** The parts of the path that the route names. */
  readonly parameters: Readonly<Record<string, string>>;
  readonly query: URLSearchParams;
  // biome-ignore lint/suspicious/noExplicitAny: whatever a client has sent
  readonly body: any;
};

type Answer = (call: ApiCall) => unknown;

/** Routes by method and path, as in "GET /spaces/:name". */
export type Routes = Record<string, Answer>;

type Member = Pick<Person, "id" | "username" | "fullname">;
/**
 * A person's role is not stored with the person: it is the kind of the team that lists them.
 */
type Team = {
  readonly id: string;
  readonly name: string;
  readonly kind: "Owner" | "Admin" | "Normal";
  readonly description: string;
  readonly spaceId: string;
  /**
   * Removing somebody assigns a new array, so a reference to the old one goes stale.
   */
  users: Member[];
};
type SpaceCluster = {
  readonly id: string;
  readonly name: string;
  readonly description: string;
  readonly region: string;
  readonly createdById: string;
};
/**
 * The users decide who gets to see a space, the teams who has which role. The two lists are kept
 * separately, so taking somebody out has to change both.
 */
export type Space = {
  readonly id: string;
  name: string;
  readonly kind: "Personal" | "Team";
  readonly createdById: string;
  readonly createdAt: string;
  readonly teams: Team[];
  users: Member[];
  readonly clusters: SpaceCluster[];
  domains: { readonly id: string; readonly domain: string }[];
};

/**
 * Makes a new object each time, so members are compared by id or username and not by identity.
 */
const toMember = ({ id, username, fullname }: Person): Member => ({ id, username, fullname });

/**
 * The owner has to be entered twice, among the users to be let in and in the team to have the
 * role.
 */
const createSpace = (name: string, kind: Space["kind"], owner: Person): Space => {
  const id = randomUUID();
  // A kind gives the name as well: "Owner" becomes "Owners".
  const createTeam = (teamKind: Team["kind"], users: Member[]): Team => ({
    id: randomUUID(),
    name: `${teamKind}s`,
    kind: teamKind,
    description: "",
    spaceId: id,
    users,
  });

  return {
    id,
    name,
    kind,
    createdById: owner.id,
    createdAt: new Date().toISOString(),
    teams: [createTeam("Owner", [toMember(owner)]), createTeam("Admin", [])],
    users: [toMember(owner)],
    clusters: [],
    domains: [],
  };
};

/** The platform's people, spaces and clusters, kept in memory. */
export const createRecords = (people: readonly Person[]) => {
  // The first three people get a personal space named after them; anybody further down the list
  // has none.
  const spaces = people
    .slice(0, 3)
    .map((person) => createSpace(person.username, "Personal", person));
  // At least two people are needed, which the cast keeps from the type checker.
  const [anna, ben] = people as [Person, Person];
  const shop = createSpace("shop", "Team", anna);
  // Joins the users but no team, and so is a member without a role.
  shop.users.push(toMember(ben));

  return {
    people: [...people],
    spaces: [...spaces, shop],
    invitations: [] as Record<string, unknown>[],
  };
};

export type Records = ReturnType<typeof createRecords>;

/** The routes about people, teams and spaces. Others add theirs. */
export const createRoutes = (records: Records, relay: Relay): Routes => {
  const findPerson = (username = "") => {
    const person = records.people.find((each) => each.username === username);

    if (!person) {
      throw new ApiError(404, `User ${username} not found`);
    }

    return person;
  };

  const isMemberOf = (space: Space, user: Person) => space.users.some(({ id }) => id === user.id);

  // A space that the user is not a member of gives the same 404 as one that does not exist.
  const findSpace = ({ parameters: { name }, user }: ApiCall) => {
    const space = records.spaces.find((each) => each.name === name && isMemberOf(each, user));

    if (!space) {
      throw new ApiError(404, "Space not found");
    }

    return space;
  };

  const findTeam = ({ parameters: { id } }: ApiCall) => {
    // Ids of teams are looked up across all spaces, as the paths of these routes name no space.
    const team = records.spaces.flatMap(({ teams }) => teams).find((each) => each.id === id);

    if (!team) {
      throw new ApiError(404, "Team not found");
    }

    return team;
  };

  const findCluster = (call: ApiCall) => {
    // Going through the space checks membership first, and the id of a cluster in another space is
    // not found.
    const cluster = findSpace(call).clusters.find(({ id }) => id === call.parameters.clusterId);

    if (!cluster) {
      throw new ApiError(404, "Cluster not found");
    }

    return cluster;
  };

  // A part with a colon arrives in the parameters under its name: ":clusterId" is read as
  // parameters.clusterId.
  return {
    "GET /users": () => records.people,
    "GET /users/:username": ({ parameters }) => findPerson(parameters.username),
    "GET /users/:username/avatar": ({ parameters }) => drawAvatar(findPerson(parameters.username)),
    "GET /users/:username/join-candidates": () => [],
    "GET /users/:username/invitations": ({ user }) =>
      records.invitations.filter(({ invitedUsername }) => invitedUsername === user.username),

    "GET /spaces": ({ user }) => records.spaces.filter((space) => isMemberOf(space, user)),
    "POST /spaces": ({ body, user }) => {
      // Compares with all spaces, also those the user cannot see, because the other routes find a
      // space by its name.
      if (records.spaces.some(({ name }) => name === body.name)) {
        throw new ApiError(422, "The name is taken");
      }

      const space = createSpace(body.name, body.kind ?? "Team", user);
      records.spaces.push(space);

      return space;
    },
    "GET /spaces/:name": findSpace,
    "PATCH /spaces/:name": (call) => Object.assign(findSpace(call), call.body),
    "DELETE /spaces/:name": (call) => {
      // An unknown space throws before anything is cut out, so the index is valid. The array
      // itself has to stay the same, since the front end holds on to it.
      records.spaces.splice(records.spaces.indexOf(findSpace(call)), 1);
    },
    "DELETE /spaces/:name/users/:username": (call) => {
      const space = findSpace(call);
      // Used for the space and for its teams, so that no role outlives the membership. An unknown
      // username changes nothing.
      const isOther = ({ username }: Member) => username !== call.parameters.username;
      space.users = space.users.filter(isOther);

      for (const team of space.teams) {
        team.users = team.users.filter(isOther);
      }
    },
    "PATCH /spaces/:name/users/:username/role": (call) => {
      const space = findSpace(call);
      const member = toMember(findPerson(call.parameters.username));

      // Leaving every team before joining the one of the wanted kind makes this a move: from
      // "Normal" to "Admin" the member ends up among the admins alone. A role that no team has
      // leaves them in none.
      for (const team of space.teams) {
        team.users = team.users.filter(({ id }) => id !== member.id);

        if (team.kind === call.body.role) {
          team.users.push(member);
        }
      }

      return { role: call.body.role };
    },
    "GET /spaces/:name/security/invitation-domains": (call) => findSpace(call).domains,
    "POST /spaces/:name/security/invitation-domains": (call) => {
      const domain = { id: randomUUID(), domain: call.body.domain };
      findSpace(call).domains.push(domain);

      return domain;
    },
    "DELETE /spaces/:name/security/invitation-domains/:domainId": (call) => {
      const space = findSpace(call);
      space.domains = space.domains.filter(({ id }) => id !== call.parameters.domainId);
    },

    "GET /spaces/:name/k8sclusters": (call) => findSpace(call).clusters,
    "POST /spaces/:name/k8sclusters": (call) => {
      // Clients may send the name under either key; if both are there, name wins.
      const { name, clusterName, description = "", region = "" } = call.body;
      const cluster = {
        id: randomUUID(),
        name: name ?? clusterName,
        description,
        region,
        createdById: call.user.id,
      };
      findSpace(call).clusters.push(cluster);

      return cluster;
    },
    "GET /spaces/:name/k8sclusters/:clusterId": findCluster,
    "DELETE /spaces/:name/k8sclusters/:clusterId": (call) => {
      const { clusters } = findSpace(call);
      const cluster = findCluster(call);
      clusters.splice(clusters.indexOf(cluster), 1);
      // Comes last, so that the relay hears only of a cluster that was found and removed.
      relay.forget(cluster.id);
    },
    "GET /spaces/:name/k8sclusters/:clusterId/token": (call) => ({
      token: relay.createToken(findCluster(call).id, call.user),
    }),
    "GET /spaces/:name/k8sclusters/:clusterId/quarn-secret": (call) => ({
      secret: relay.getSecret(findCluster(call).id),
    }),

    "GET /teams": ({ user }) =>
      records.spaces.filter((space) => isMemberOf(space, user)).flatMap(({ teams }) => teams),
    "GET /teams/:id": findTeam,
    "POST /teams": ({ body }) => {
      const space = records.spaces.find(({ id }) => id === body.spaceId);

      if (!space) {
        throw new ApiError(404, "Space not found");
      }

      // The body is spread last and so overrides the defaults: a kind of "Admin" that is sent
      // replaces "Normal".
      const team = {
        id: randomUUID(),
        kind: "Normal" as const,
        description: "",
        users: [],
        ...body,
      };
      space.teams.push(team);

      return team;
    },
    "DELETE /teams/:id": (call) => {
      const team = findTeam(call);

      // Refills the same array, as a space's teams cannot be reassigned. The filter runs before
      // splice empties the array, so it still sees every team.
      for (const { teams } of records.spaces) {
        teams.splice(0, teams.length, ...teams.filter((each) => each !== team));
      }
    },
    "POST /teams/:id/users": (call) => {
      const team = findTeam(call);
      team.users.push(toMember(findPerson(call.body.username)));

      return team;
    },
    "DELETE /teams/:id/users/:username": (call) => {
      const team = findTeam(call);
      team.users = team.users.filter(({ username }) => username !== call.parameters.username);

      return team;
    },

    "GET /invitations": ({ user }) =>
      records.invitations.filter(({ createdById, invitedUsername }) =>
        [createdById, invitedUsername].some((each) => each === user.id || each === user.username),
      ),
    "GET /invitations/:id": ({ parameters }) => {
      const invitation = records.invitations.find(({ id }) => id === parameters.id);

      if (!invitation) {
        throw new ApiError(404, "Invitation not found");
      }

      return invitation;
    },
    "POST /invitations": ({ body, user }) => {
      const space = records.spaces.find(({ id }) => id === body.spaceId);

      if (!space) {
        throw new ApiError(404, "Space not found");
      }

      if (space.users.some(({ username }) => username === body.invitedUsername)) {
        throw new ApiError(422, "User is already in space");
      }

      // Here the body comes first, unlike for teams, so the client cannot set the id, the key, the
      // state or the creator. The key differs from the id and is what the invitation's link
      // carries. It expires after 7 × 86,400,000 ms, which is seven days.
      const invitation = {
        ...body,
        id: randomUUID(),
        key: randomUUID(),
        state: "pending",
        createdById: user.id,
        createdBy: toMember(user),
        createdAt: new Date().toISOString(),
        expiryTime: new Date(Date.now() + 7 * 86_400_000).toISOString(),
        spaceName: space.name,
      };
      records.invitations.push(invitation);

      return invitation;
    },
    "PATCH /invitations/:id": ({ parameters, body, user }) => {
      const invitation = records.invitations.find(({ id }) => id === parameters.id);
      // Without an invitation this looks for an undefined id and finds no space. An invitation
      // whose space has been deleted therefore also counts as not found.
      const space = records.spaces.find(({ id }) => id === invitation?.spaceId);

      if (!invitation || !space) {
        throw new ApiError(404, "Invitation not found");
      }

      // Other states are merely recorded. The check for membership keeps a second acceptance from
      // listing the user twice.
      if (["accepted", "active"].includes(body.state) && !isMemberOf(space, user)) {
        space.users.push(toMember(user));
      }

      return Object.assign(invitation, body);
    },

    "GET /notifications": () => [],
    "POST /zendesk-jwt": ({ user }) => ({ access_token: `chat-token-of-${user.username}` }),
  };
};
