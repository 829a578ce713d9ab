/*
 * Tests the store of tokens together with getAccessToken, which waits for a good one. Each test
 * gets a new store over a model held in memory, and fills it with unsigned tokens made on the
 * spot. Covered are reading the claims, remembering a refused refresh token, the outcomes of a
 * refresh, and when waiting is given up.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { type FetchResponse, StatusCodeError } from "#core/fetch/contracts.ts";
import { createTypedEventEmitter } from "#core/utilities/events/event-emitter.ts";
import { result } from "#core/utilities/results/result.ts";
import {
  type ElectronSyncStore,
  modelUpdateEventName,
} from "#storage/configuration-stores/synced-stores/contracts.ts";
import { getAccessToken } from "./access-token.ts";
import { AuthTokenStore, defaultAuthTokenModel } from "./auth-token-store.ts";

type Model = typeof defaultAuthTokenModel;

let store: AuthTokenStore;

/**
 * Has the three parts of a JWT, but just the middle one, the claims, can be decoded. The code
 * under test must therefore get by without checking a signature.
 */
const issue = (claims: object) =>
  `x.${Buffer.from(JSON.stringify(claims)).toString("base64url")}.x`;

/**
 * The exp claim counts in seconds, whereas Date.now() gives milliseconds.
 */
const expireIn = (seconds: number) => issue({ sub: "id", exp: Date.now() / 1_000 + seconds });

beforeEach(() => {
  const events = createTypedEventEmitter<{ [modelUpdateEventName]: [model: Model] }>();
  let latest = defaultAuthTokenModel;
  store = new AuthTokenStore({
    events,
    getModel: () => latest,
    // The model is replaced before the event goes out, so a listener that calls getModel already
    // finds the new one.
    setModel: async (model) => {
      latest = model;
      events.emit(modelUpdateEventName, model);
    },
    dispose: () => {},
    path: "",
  } satisfies ElectronSyncStore<Model>);
  // getAccessToken warns when it gives up with a fault, which would clutter the output.
  vi.spyOn(console, "warn").mockImplementation(() => {});
});

// The rows for 4 and 60 seconds enclose the default margin: a token about to run out already
// counts as expired though it is still valid in form. A missing or unreadable token is not expired
// but invalid, and one without exp does not expire.
it.each([
  ["no token", "", { authenticated: false, isExpired: false, isValid: false, userId: undefined }],
  ["no JWT", "abc", { authenticated: true, isExpired: false, isValid: false, userId: undefined }],
  [
    "one for 4 more seconds",
    expireIn(4),
    { authenticated: true, isExpired: true, isValid: true, userId: "id" },
  ],
  [
    "one for 60 more seconds",
    expireIn(60),
    { authenticated: true, isExpired: false, isValid: true, userId: "id" },
  ],
  [
    "one for ever",
    issue({ sub: "id" }),
    { authenticated: true, isExpired: false, isValid: true, userId: "id" },
  ],
])("tells what there is to tell of %s", async (_name, access_token, expected) => {
  await store.updateToken({ access_token });

  expect({
    authenticated: store.authenticated,
    isExpired: store.isExpired(),
    isValid: store.isAccessTokenValid(),
    userId: store.userId,
  }).toEqual(expected);
});

it("remembers that a refresh token was refused until there is another", async () => {
  await store.updateToken({ refresh_token: "one" });
  await store.updateRefreshTokenInvalidGrant(true);
  // Storing the same refresh token again must not clear the refusal; a different one does, as the
  // next step shows.
  await store.updateToken({ refresh_token: "one", access_token: "a" });
  expect(store.refreshTokenInvalidGrant).toBe(true);

  await store.updateToken({ refresh_token: "two" });
  expect(store.refreshTokenInvalidGrant).toBe(false);
  // An update touches just the fields it is given, so the access token from before is still there.
  expect(store.access_token).toBe("a");

  await store.clear();
  expect(store.store.getModel()).toEqual(defaultAuthTokenModel);
});

it("tells a refusal from a failure when it refreshes", async () => {
  await expect(store.refresh(vi.fn())).rejects.toThrow("Refresh token missing.");
  // The refresh token carries the issuer and the client as claims, and no other configuration is
  // given to the store here.
  await store.updateToken({ refresh_token: issue({ iss: "https://issuer", azp: "client" }) });
  const fail = (status: number, body: object) => async () =>
    result.error(
      new StatusCodeError({
        method: "POST",
        pathname: "",
        status,
        statusText: "",
        body: JSON.stringify(body),
      }),
    );

  // A 400 with invalid_grant is a refusal and becomes an InvalidGrantError with the description as
  // its message. The 500 below comes through as the plain status error.
  await expect(
    store.refresh(fail(400, { error: "invalid_grant", error_description: "revoked" })),
  ).rejects.toMatchObject({ name: "InvalidGrantError", message: "revoked" });
  await expect(store.refresh(fail(500, {}))).rejects.toBeInstanceOf(StatusCodeError);
});

it("takes no tokens of another user for its own", async () => {
  await store.updateToken({
    access_token: issue({ sub: "anna" }),
    refresh_token: issue({ iss: "https://issuer", azp: "client" }),
  });
  // One token serves as access, refresh and id token, so after an accepted refresh the stored two
  // are equal.
  const answer = (sub: string) => async () => {
    const token = issue({ sub });
    const tokens = { access_token: token, refresh_token: token, id_token: token, expires_in: 9 };

    return result.ok({ json: async () => result.ok(tokens) } as FetchResponse);
  };

  await expect(store.refresh(answer("ben"))).rejects.toThrow("another user");
  // The refused answer has left the stored tokens alone.
  expect(store.userId).toBe("anna");
  await store.refresh(answer("anna"));
  expect(store.refresh_token).toBe(store.access_token);
});

it("waits for a token that is still good only as long as there is hope", async () => {
  vi.spyOn(console, "info").mockImplementation(() => {});
  await store.updateToken({ access_token: expireIn(-1), refresh_token: "one" });
  // Resolves at once, so the test counts the waits without spending the time.
  const delay = vi.fn(async () => {});
  await getAccessToken({ authTokenStore: store, delay });
  // Of the 30 attempts the last gives up without waiting, and the other 29 wait twice each, once
  // for the retry and once for the backoff: 58 waits.
  expect(delay.mock.calls.length).toBeGreaterThan(50);

  delay.mockClear();
  // The good token arrives during the first wait. The check before the backoff then finds no
  // fault, so there is no second wait.
  delay.mockImplementationOnce(() => store.updateToken({ access_token: expireIn(60) }));
  expect(await getAccessToken({ authTokenStore: store, delay })).toBe(store.access_token);
  expect(delay).toHaveBeenCalledTimes(1);

  delay.mockClear();
  await store.updateToken({ access_token: expireIn(-1), refresh_token: "one" });
  await store.updateRefreshTokenInvalidGrant(true);
  await getAccessToken({ authTokenStore: store, delay });
  // With the refresh token refused there is no hope of a new one, so the expired token comes back
  // at once.
  expect(delay).not.toHaveBeenCalled();
});
