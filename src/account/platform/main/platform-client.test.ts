/*
 * Runs the client against a real HTTP server on the local machine, so that addresses, headers and
 * bodies are checked as they arrive. Before each test a new server and client are made; the server
 * records what it is asked in `asked` and replies with whatever `answer` holds at that moment. A
 * test therefore sets `answer` first, calls a service and then looks at the record or at the error
 * thrown.
 */
import { once } from "node:events";
import { createServer, type IncomingMessage } from "node:http";
import type { AddressInfo } from "node:net";
import { text } from "node:stream/consumers";
import { beforeEach, describe, expect, it, onTestFinished, vi } from "vitest";
import {
  ClusterNotFoundException,
  ConflictException,
  ForbiddenException,
  MultiStatusException,
  NotFoundException,
  OstrelSDKException,
  PastExpiryException,
  SpaceNotFoundException,
  TokenNotFoundException,
  UnauthorizedException,
  UnprocessableEntityException,
  UsernameAlreadyExistsException,
} from "#account/platform-errors/contracts.ts";
import { OstrelPlatformClient } from "./ostrel-platform-client.ts";

type Asked = {
  readonly request: string;
  readonly authorization: string | undefined;
  readonly body: unknown;
};

let asked: Asked[];
let answer: { status: number; body?: unknown };
let address: string;
let client: OstrelPlatformClient;

/**
 * Only the middle part means something: it names the user "anna", who appears in the paths of
 * requests about the signed-in user. The last part is a marker that the test for leaks searches
 * for.
 */
const token = `x.${Buffer.from(JSON.stringify({ preferred_username: "anna" })).toString("base64url")}.planted`;

const readBody = async (request: IncomingMessage) => {
  const body = await text(request);

  // Only objects are parsed. A request without a body is recorded as an empty string, which is
  // what the table below expects of its GET requests.
  return body.startsWith("{") ? JSON.parse(body) : body;
};

beforeEach(async () => {
  asked = [];
  answer = { status: 200, body: {} };
  const server = createServer(async (request, response) => {
    // The body is awaited before the entry is added, and the reply is sent after that, so the
    // record is complete by the time the client's promise settles.
    asked.push({
      request: `${request.method} ${request.url}`,
      authorization: request.headers.authorization,
      body: await readBody(request),
    });
    response
      .writeHead(answer.status, { "content-type": "application/json" })
      .end(answer.body === undefined ? undefined : JSON.stringify(answer.body));
  });
  // Port 0 lets the system choose a free one, which is known only once the server listens.
  await once(server.listen(0, "127.0.0.1"), "listening");
  onTestFinished(() => {
    // The client may leave connections open for reuse, and `close` alone would wait for those
    // still in use.
    server.closeAllConnections();
    server.close();
  });
  address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  client = new OstrelPlatformClient({
    accessToken: token,
    apiEndpointAddress: address,
    keyCloakAddress: address,
    keycloakRealm: "realm",
    proxyConfigs: false,
  });
});

type Ask = (asking: OstrelPlatformClient) => Promise<unknown>;

// Each row has the expected request, the call and the expected body. Values must stay one part of
// the path, so "../x" arrives as "..%2Fx" and "a/b" as "a%2Fb". Some rows pin translations: the
// role "Member" is sent as "Normal" for a space but unchanged for a business, an empty status adds
// no query, and the field `other` is dropped.
it.each<readonly [string, Ask, unknown]>([
  ["GET /users/..%2Fx?a=b", ({ user }) => user.getOne({ username: "../x" }, "a=b"), ""],
  ["GET /users/anna/emails", ({ user }) => user.getEmails(), ""],
  [
    "DELETE /users/anna/emails",
    ({ user }) => user.deleteEmails({ emails: ["a"] }),
    { emails: ["a"] },
  ],
  ["GET /spaces/a%2Fb/?x=1", ({ space }) => space.getOne({ name: "a/b", queryString: "x=1" }), ""],
  ["GET /spaces/?x=1", ({ space }) => space.getMany("x=1"), ""],
  [
    "PATCH /spaces/a/users/ben/role",
    ({ roles }) => roles.setUserRole("a", "ben", "Member"),
    { role: "Normal" },
  ],
  [
    "GET /sso/account-link?provider=a%26b&clientId=c",
    ({ sso }) => sso.getSSOProviderConnectionLink("a&b", "c"),
    "",
  ],
  [
    "POST /businesses/b/hierarchies/invitations",
    ({ business }) => business.createChildInvitation("b"),
    {},
  ],
  [
    "POST /businesses/b/invitations",
    ({ business }) => business.createInvitation("b", "e"),
    { email: "e", role: "Member" },
  ],
  [
    "GET /businesses/b/managed-domains",
    ({ business }) => business.getAllManagedDomains("b", { status: "" }),
    "",
  ],
  [
    "PATCH /businesses/b",
    ({ business }) => business.updateOne("b", { name: "n", other: 1 } as never),
    { name: "n" },
  ],
])("asks %s in the name of the user", async (request, ask, body) => {
  await ask(client);

  // Compares the whole record, so a second, unexpected request would fail the test too.
  expect(asked).toEqual([{ request, authorization: `Bearer ${token}`, body }]);
});

it("asks nothing where a name would lead to another path", async () => {
  // Parsing an address resolves "." and ".." away, and a deletion with an empty name would point
  // at the whole collection. Encoding doesn't help with any of these, so they have to be refused
  // before anything is sent.
  await expect(client.user.getOne({ username: ".." })).rejects.toThrow();
  await expect(client.business.removeOneChild("b", "")).rejects.toThrow();
  await expect(client.space.deleteOne({ name: "." })).rejects.toThrow();

  expect(asked).toEqual([]);
});

it("leaves the user out where the platform needs none", async () => {
  await client.demoCluster.getConfig();

  expect(asked[0]?.authorization).toBeUndefined();
});

describe("a refusal", () => {
  const join: Ask = ({ business }) => business.updateBusinessJoinRequests("b", []);
  // Two of the five, "failed" and "denied", aren't a "success", which gives the "2 out of 5"
  // expected below.
  const outcomes = ["success", "failed", "success", "denied", "success"].map((status) => ({
    status,
  }));

  // The columns are the name, the status and body of the reply, the call, the expected class and
  // the expected message. The meaning of a status depends on the operation: 401 is an
  // `UnauthorizedException` for a team but an `UnprocessableEntityException` for a change of role.
  // The body can decide as well: a 404 that speaks of a space blames the space, and one without a
  // body blames the cluster.
  it.each<readonly [string, number, unknown, Ask, unknown, string]>([
    [
      "by the platform's words",
      401,
      { message: "Who?" },
      ({ team }) => team.removeUser({ id: "t", username: "u" }),
      UnauthorizedException,
      "Who?",
    ],
    [
      "by a default text",
      401,
      {},
      ({ space }) => space.getMany(),
      UnauthorizedException,
      "Failed to verify authorization token",
    ],
    [
      "of a space",
      404,
      { message: "Space x" },
      ({ space }) => space.getClusterToken({ name: "s", clusterId: "c" }),
      SpaceNotFoundException,
      `Couldn't find space "s"`,
    ],
    [
      "of a cluster",
      404,
      undefined,
      ({ space }) => space.getClusterToken({ name: "s", clusterId: "c" }),
      ClusterNotFoundException,
      `Couldn't find cluster "c"`,
    ],
    [
      "of a user's name",
      409,
      {},
      ({ user }) => user.updateOne("u", {}),
      UsernameAlreadyExistsException,
      "Conflict",
    ],
    [
      "of a token",
      500,
      { message: "Token of User" },
      ({ user }) => user.deleteOne("u"),
      TokenNotFoundException,
      "Token not found",
    ],
    [
      "of an invitation",
      422,
      undefined,
      ({ invitation }) => invitation.createOne({}),
      PastExpiryException,
      "Expiry time can't be in the past",
    ],
    [
      "with another status than it means",
      401,
      {},
      ({ business }) => business.changeBusinessUserRole("b", "u", "r"),
      UnprocessableEntityException,
      "Unprocessable entity",
    ],
    [
      "with yet another one",
      409,
      {},
      ({ business }) => business.updateOne("b", {}),
      ForbiddenException,
      "Forbidden",
    ],
    [
      "of some of many",
      207,
      { error: "e", "multi-status": outcomes },
      join,
      MultiStatusException,
      "Failed to update 2 out of 5 join requests. Please try again later.",
    ],
    [
      "of unnamed ones",
      207,
      { "multi-status": outcomes },
      join,
      MultiStatusException,
      "Failed to update some of the items",
    ],
    [
      "that nobody expects",
      500,
      {},
      ({ space }) => space.getMany(),
      OstrelSDKException,
      "Unexpected exception [Ostrel Platform SDK]",
    ],
  ])("%s is told by its own class", async (_name, status, body, ask, exception, message) => {
    vi.spyOn(console, "error").mockImplementation(() => {});
    answer = { status, body };

    // If the call succeeded by mistake, this would be the answer's body, whose constructor is none
    // of the expected classes.
    const error = await ask(client).catch((thrown) => thrown);

    // Compares the constructor because `toBeInstanceOf` would also accept a subclass, such as a
    // `UsernameAlreadyExistsException` where a `ConflictException` is expected.
    expect((error as Error).constructor).toBe(exception);
    expect(error).toMatchObject({ message });
  });

  it("never carries the user's token, which would end up in a log", async () => {
    const logged = vi.spyOn(console, "error").mockImplementation(() => {});
    answer = { status: 500, body: { message: "Broken" } };

    for (const ask of [client.space.getMany(), client.team.getMany()] as Promise<unknown>[]) {
      const error = await ask.catch((thrown) => thrown);
      const { rawException } = error as OstrelSDKException;
      // The original error is looked at separately, since it is where the request would hang. The
      // spread lays out the error's own fields even if its class has a `toJSON` that leaves some
      // out.
      expect(JSON.stringify([error, rawException, { ...(error as Error) }])).not.toContain(
        "planted",
      );
    }

    expect(JSON.stringify(logged.mock.calls)).not.toContain("planted");
  });
});

it("tells classes of exceptions apart", () => {
  const error = new UsernameAlreadyExistsException();

  expect(error).toBeInstanceOf(ConflictException);
  expect(error).toBeInstanceOf(OstrelSDKException);
  // The relation holds in one direction only: the general conflict must not pass for the special
  // one, or a handler for taken names would catch other conflicts.
  expect(new ConflictException()).not.toBeInstanceOf(UsernameAlreadyExistsException);
  expect(error).not.toBeInstanceOf(NotFoundException);
});

it("takes only notifications that it can show", async () => {
  const good = { title: "t", summary: "s", severity: "low", kind: "text", extra: 1 };
  // Neither entry may keep `extra`, and the first shows that a title and a description are enough
  // without a severity or a kind.
  answer.body = [{ title: "t", description: "d", extra: 1 }, good];
  expect(await client.notification.getMany()).toEqual([
    { title: "t", description: "d" },
    { title: "t", summary: "s", severity: "low", kind: "text" },
  ]);

  // One link that would run a script makes the whole list fail, rather than being left out of it.
  answer.body = [{ ...good, link: "javascript:alert()" }];
  await expect(client.notification.getMany()).rejects.toThrow();
});
