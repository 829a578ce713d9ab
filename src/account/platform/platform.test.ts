/*
 * Runs the account code against a platform started anew for each test and checks both the answers
 * and the requests that arrived. The setup signs a user in and waits until the window knows her,
 * so each test begins with a working session. The first test acts from the window's container and
 * takes one space from its making onwards; its steps use what earlier ones made, so their order
 * matters. The second works in main's container and checks that a client whose signal is aborted
 * sends nothing.
 */
import { beforeEach, expect, it, onTestFinished } from "vitest";
import { fetchUserInformationInjectionToken } from "#core/account/contracts.ts";
import type { Container } from "#core/container/di.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { startAccount } from "#test/platform/start-account.ts";
import { startPlatform } from "#test/platform/start-platform.ts";
import * as contracts from "./contracts.ts";
import { createPlatformClientInjectable } from "./main/create-client.ts";

let platform: Awaited<ReturnType<typeof startPlatform>>;
let main: Container;
let window: Container;

beforeEach(async () => {
  platform = await startPlatform();
  // Registered right after the start, so that the platform is stopped even when a later step of
  // the setup fails.
  onTestFinished(platform.stop);
  const account = await startAccount(platform.environment);
  ({ main, window } = account);
  // Before the sign-in there is no username, so the lookup gives an error result. The empty list
  // of requests shows that it did not get as far as the platform.
  expect(await window.inject(fetchUserInformationInjectionToken)()).toMatchObject({ isOk: false });
  expect(platform.requests).toEqual([]);
  await account.signIn("id-of-anna");
  // The window may learn the username some time after signIn has resolved, so the lookup is
  // repeated until it gives the user. A single check could come too early.
  await expect
    .poll(() => window.inject(fetchUserInformationInjectionToken)())
    .toMatchObject({ value: { fullname: "Anna Berg" } });
});

it("lets windows share a space with others, from its making to its end", async () => {
  const {
    addInvitationDomainInjectionToken,
    addTeamUserInjectionToken,
    createInvitationInjectionToken,
    createJoinRequestChannel,
    createSpaceClusterInjectionToken,
    createSpaceInjectionToken,
    createTeamInjectionToken,
    deleteInvitationDomainInjectionToken,
    deleteSpaceClusterInjectionToken,
    deleteTeamInjectionToken,
    getAllSpaceClustersInjectionToken,
    getClusterTokenInjectionToken,
    getDemoClusterConfigInjectionToken,
    getJoinCandidatesChannel,
    getManyInvitationsInjectionToken,
    getManySpacesInjectionToken,
    getManyUsersInjectionToken,
    getQuarnSecretInjectionToken,
    getSpaceClustersInjectionToken,
    getSpaceInjectionToken,
    getSpaceInvitationDomainsInjectionToken,
    getUserAvatarInjectionToken,
    removeSpaceUserInjectionToken,
    removeTeamUserInjectionToken,
    setUserRoleInjectionToken,
    updateInvitationInjectionToken,
    updateSpaceInjectionToken,
  } = contracts;
  // The first two routes give fixed values, which the window must receive unchanged. The third
  // echoes the body, so its answer shows what was sent.
  platform.routes["GET /spaces/:name/k8sclusters/:clusterId/token"] = () => ({ token: "a.b.c" });
  platform.routes["GET /spaces/:name/k8sclusters/:clusterId/quarn-secret"] = () => "secret";
  platform.routes["POST /users/:username/join-requests"] = ({ body }) => body;

  const space = await window.inject(createSpaceInjectionToken)({ name: "a b", kind: "Team" });
  // The name is taken by the line above, and the refusal has to reach the window as a rejection
  // that still names the space.
  await expect(window.inject(createSpaceInjectionToken)({ name: "a b" })).rejects.toThrow(
    "Space name 'a b' is already reserved, please use a different name",
  );
  await window.inject(updateSpaceInjectionToken)({ name: "a b", changes: { name: "a/b" } });
  // Unescaped, the slash would split the path: /spaces/a/b/k8sclusters does not fit a route with
  // one :name segment. Later calls by this name therefore test the escaping too.
  const name = "a/b";
  expect(await window.inject(getManySpacesInjectionToken)()).toContainEqual(
    expect.objectContaining({ name }),
  );

  const domain = await window.inject(addInvitationDomainInjectionToken)({ name, domain: "x.org" });
  expect(await window.inject(getSpaceInvitationDomainsInjectionToken)({ name })).toEqual([domain]);
  // Deletion goes by the id in the platform's answer, not by the text of the domain.
  await window.inject(deleteInvitationDomainInjectionToken)({
    name,
    invitationDomainId: domain.id,
  });
  expect(await window.inject(getSpaceInvitationDomainsInjectionToken)({ name })).toEqual([]);

  const invitation = await window.inject(createInvitationInjectionToken)({
    kind: "directInvite",
    spaceId: space.id,
    invitedUsername: "ben",
  });
  expect(await window.inject(getManyInvitationsInjectionToken)()).toEqual([invitation]);
  const revoked = { id: invitation.id, state: "revoked" };
  // Compares just the id and the state, so the answer may carry the other fields of the invitation
  // as well.
  expect(await window.inject(updateInvitationInjectionToken)(revoked)).toMatchObject(revoked);

  const team = await window.inject(createTeamInjectionToken)({
    team: { name: "Testers", description: "", spaceId: space.id },
  });
  const member = { id: team.id, username: "ben" };
  await window.inject(addTeamUserInjectionToken)(member);
  // Reads the team through its space at each call, so the checks see what the platform holds now
  // and not the answer to the last change. Gives undefined once the team is gone.
  const getTeam = async () =>
    (await window.inject(getSpaceInjectionToken)({ name })).teams?.find(({ id }) => id === team.id);
  expect(await getTeam()).toMatchObject({ users: [{ username: "ben" }] });
  await window.inject(removeTeamUserInjectionToken)(member);
  expect(await getTeam()).toMatchObject({ users: [] });
  await window.inject(deleteTeamInjectionToken)({ id: team.id });
  expect(await getTeam()).toBeUndefined();

  const role = { spaceName: name, username: "ben", role: "Admin" as const };
  expect(await window.inject(setUserRoleInjectionToken)(role)).toEqual({ role: "Admin" });
  await window.inject(removeSpaceUserInjectionToken)({ name, username: "ben" });

  const cluster = await window.inject(createSpaceClusterInjectionToken)({
    clusterName: "shop",
    description: "",
    region: "eu",
    spaceName: name,
  });
  expect(await window.inject(getSpaceClustersInjectionToken)({ name })).toEqual([cluster]);
  expect(await window.inject(getAllSpaceClustersInjectionToken)()).toEqual([cluster]);
  const ofSpace = { spaceName: name, clusterId: cluster.id };
  expect(await window.inject(getClusterTokenInjectionToken)(ofSpace)).toBe("a.b.c");
  expect(await window.inject(getQuarnSecretInjectionToken)(ofSpace)).toBe("secret");
  await window.inject(deleteSpaceClusterInjectionToken)(ofSpace);
  expect(await window.inject(getSpaceClustersInjectionToken)({ name })).toEqual([]);

  const getAvatar = window.inject(getUserAvatarInjectionToken);
  // Unescaped, the dots would climb out of the users: /users/../x/avatar is the same as /x/avatar.
  // The value is matched by the start of the base64 text that is made of the image's bytes.
  expect(await getAvatar({ username: "../x" })).toMatchObject({
    isOk: true,
    value: expect.stringMatching(/^iVBOR/),
  });
  // A failure here is a result with isOk false, unlike the second making of a space above, which
  // rejects.
  expect(await getAvatar({ username: "nobody" })).toMatchObject({ isOk: false });
  expect(await window.inject(getManyUsersInjectionToken)()).toHaveLength(4);
  expect(await window.inject(getDemoClusterConfigInjectionToken)()).toBe("");
  // The last two requests go through their channels directly, not through an injected function for
  // each.
  const request = window.inject(requestFromChannelInjectionToken);
  expect(await request(getJoinCandidatesChannel)).toEqual([]);
  expect(await request(createJoinRequestChannel, { businessId: "b" })).toEqual({ businessId: "b" });
});

it("does nothing that its asker has given up while it waited for tokens", async () => {
  const patience = new AbortController();
  const client = await main.inject(createPlatformClientInjectable)(patience.signal);
  const creation = client.space.createOne({ name: "late" });
  // No await stands between the call and the abort, so the creation is still under way when the
  // signal fires. Awaiting anything in between could let the request leave first.
  patience.abort();

  // The rejection is awaited first, so that the creation has ended before the requests are read.
  // Read earlier, the list could lack the POST merely because it had not been sent yet.
  await expect(creation).rejects.toThrow();
  expect(platform.requests).not.toContain("POST /spaces");
});
