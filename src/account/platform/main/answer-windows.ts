/*
 * Answers the windows' requests to the platform from the main process. Every channel in the table
 * is paired with a small function that picks the service it needs from a client and passes the
 * request on. Each request gets a client of its own, and the whole work, from making that client
 * to the last answer, runs under one time limit whose signal reaches the client's token lookup.
 * Once the work has settled or the time is up, the signal aborts, and that client can send nothing
 * more that needs the user's token.
 */
import { make } from "#core/container/injectable.ts";
import {
  getRequestChannelListenerInjectable,
  type RequestChannel,
} from "#core/messaging/contracts.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { hasStringProperty, isString } from "#core/utilities/values/guards.ts";
import {
  addInvitationDomainChannel,
  addTeamUserChannel,
  createInvitationChannel,
  createJoinRequestChannel,
  createSpaceChannel,
  createSpaceClusterChannel,
  createTeamChannel,
  deleteInvitationDomainChannel,
  deleteSpaceClusterChannel,
  deleteTeamChannel,
  getAllSpaceClustersChannel,
  getClusterTokenChannel,
  getDemoClusterConfigChannel,
  getJoinCandidatesChannel,
  getManyInvitationsChannel,
  getManySpacesChannel,
  getManyUsersChannel,
  getQuarnSecretChannel,
  getSpaceChannel,
  getSpaceClustersChannel,
  getSpaceInvitationDomainsChannel,
  getUserAvatarChannel,
  getUserChannel,
  removeSpaceUserChannel,
  removeTeamUserChannel,
  setUserRoleChannel,
  updateInvitationChannel,
  updateSpaceChannel,
} from "../contracts.ts";
import { createPlatformClientInjectable } from "./create-client.ts";
import type { OstrelPlatformClient } from "./ostrel-platform-client.ts";

/**
 * In milliseconds. The error's text is derived from it, so 30_000 is told as 30 seconds and a
 * change here changes both.
 */
const timeLimit = 30_000;

/**
 * Limits how long a window waits for the platform, or for new tokens, which may take minutes. What its user has been
 * told of must not be done later all the same.
 */
export const withinTimeLimitInjectable = make("within-time-limit", (di) => {
  const delay = di.inject(delayInjectionToken);

  // The race only stops waiting and can't stop the work itself, so `ask` has to hand the signal on
  // to whatever could still act after the user has been told of a failure.
  return async <Answer>(ask: (signal: AbortSignal) => Promise<Answer>): Promise<Answer> => {
    const settling = new AbortController();

    try {
      // Whichever settles first decides, so a failure of `ask` comes through at once. One that
      // comes after the timeout is dropped silently, because the race has already attached its
      // handlers to both promises.
      return await Promise.race([
        ask(settling.signal),
        delay(timeLimit, settling.signal).then(() => {
          throw new Error(
            `The platform hasn't answered for ${timeLimit / 1_000} seconds. Check your network connection, then try again.`,
          );
        }),
      ]);
    } finally {
      // Runs after an answer, a failure and a timeout alike. If a token arrives after 40 seconds,
      // the client finds the signal aborted and throws before it sends the request.
      settling.abort();
    }
  };
});

const answerWith = <Request, Answer>(
  channel: RequestChannel<Request, Answer>,
  ask: (client: OstrelPlatformClient, request: Request) => Promise<Answer>,
) =>
  getRequestChannelListenerInjectable({
    channel,
    getHandler: (di) => {
      const withinTimeLimit = di.inject(withinTimeLimitInjectable);
      const createClient = di.inject(createPlatformClientInjectable);

      // The client is bound to the signal of one request, so it can't be shared: after the first
      // answer it would refuse to use its tokens. The signal is checked only when a token arrives,
      // so a request that has already left isn't called back.
      return (request) =>
        withinTimeLimit(async (signal) => ask(await createClient(signal), request));
    },
  });

/** The platform answers a secret either by itself or in a record. */
const toText = (answer: unknown, field: string): string => {
  // For the field "token", both "abc" and { token: "abc" } give "abc". A record without such a
  // text stays a record and fails the check below, so the window gets an error rather than an
  // object.
  const text = isObject(answer) && hasStringProperty(answer, field) ? answer[field] : answer;

  if (!isString(text)) {
    throw new Error(`The platform's answer has no ${field}`);
  }

  return text;
};

/**
 * The feature registers these one by one, so a channel without an entry here gets no handler from
 * this module. The avatar's entry wraps only the service call, so a timeout still rejects.
 */
export const handlers = [
  answerWith(createSpaceChannel, ({ space }, newSpace) => space.createOne(newSpace)),
  answerWith(getSpaceChannel, ({ space }, request) => space.getOne(request)),
  answerWith(getManySpacesChannel, ({ space }, queryString) => space.getMany(queryString)),
  answerWith(updateSpaceChannel, ({ space }, { name, changes }) => space.updateOne(name, changes)),
  answerWith(removeSpaceUserChannel, ({ space }, request) => space.removeOneUser(request)),
  answerWith(setUserRoleChannel, ({ roles }, { spaceName, username, role }) =>
    roles.setUserRole(spaceName, username, role),
  ),

  answerWith(getSpaceInvitationDomainsChannel, ({ space }, request) =>
    space.getInvitationDomains(request),
  ),
  answerWith(addInvitationDomainChannel, ({ space }, request) =>
    space.addInvitationDomain(request),
  ),
  answerWith(deleteInvitationDomainChannel, ({ space }, request) =>
    space.deleteInvitationDomain(request),
  ),

  answerWith(getSpaceClustersChannel, ({ space }, request) => space.getClusters(request)),
  answerWith(getAllSpaceClustersChannel, async ({ space }) => {
    const spaces = await space.getMany();

    // The clusters of all spaces are asked for at once, under the one time limit. Spaces with 2
    // and 1 clusters give one list of 3, in the order of the spaces; no spaces give an empty list,
    // and a single failure fails the whole answer.
    return (await Promise.all(spaces.map(({ name }) => space.getClusters({ name })))).flat();
  }),
  answerWith(
    createSpaceClusterChannel,
    ({ space }, { spaceName, clusterName, description, region }) =>
      space.createOneCluster({
        name: spaceName,
        cluster: { name: clusterName, description, region },
      }),
  ),
  answerWith(deleteSpaceClusterChannel, ({ space }, { spaceName, clusterId }) =>
    space.deleteOneCluster({ name: spaceName, clusterId }),
  ),
  answerWith(getClusterTokenChannel, async ({ space }, { spaceName, clusterId }) =>
    toText(await space.getClusterToken({ name: spaceName, clusterId }), "token"),
  ),
  answerWith(getQuarnSecretChannel, async ({ space }, { spaceName, clusterId }) =>
    toText(await space.getQuarnSecret({ name: spaceName, clusterId }), "secret"),
  ),

  answerWith(createTeamChannel, ({ team }, request) => team.createOne(request)),
  answerWith(deleteTeamChannel, ({ team }, request) => team.deleteOne(request)),
  answerWith(addTeamUserChannel, ({ team }, request) => team.addUser(request)),
  answerWith(removeTeamUserChannel, ({ team }, request) => team.removeUser(request)),

  answerWith(createInvitationChannel, ({ invitation }, request) => invitation.createOne(request)),
  answerWith(updateInvitationChannel, ({ invitation }, request) => invitation.updateOne(request)),
  answerWith(getManyInvitationsChannel, ({ invitation }) => invitation.getMany()),

  answerWith(getUserChannel, ({ user }, request) => user.getOne(request)),
  answerWith(getManyUsersChannel, ({ user }, queryString) => user.getMany(queryString)),
  answerWith(getUserAvatarChannel, ({ user }, { username }) =>
    withTryForResult(() => user.getAvatar(username))(),
  ),
  answerWith(getJoinCandidatesChannel, ({ user }) => user.getJoinCandidates()),
  answerWith(createJoinRequestChannel, ({ user }, { businessId }) =>
    user.createJoinRequest(businessId),
  ),

  answerWith(getDemoClusterConfigChannel, ({ demoCluster }) => demoCluster.getConfig()),
];
