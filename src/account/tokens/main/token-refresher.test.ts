/*
 * Exercises a TokenRefresher under fake time, with an identity server played by the refresh mock
 * and by issue, which makes up the answers. Each test gets its own refresher, an observable
 * refresh token and empty records. The dependencies read the shared variables late, so a test may
 * change the claims, the server's clock or the probe after the refresher exists. Refreshes are
 * judged by when they happen, in seconds since the setup, or by the tokens they were called with.
 */
import { observable, runInAction } from "mobx";
import { beforeEach, expect, it, vi } from "vitest";
import { isAbortError } from "#core/utilities/errors/errors.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import { advanceFakeTime, useFakeTime } from "#testing/time.ts";
import { TokenRefresher, type TokenSet } from "./token-refresher.ts";

const nowInSeconds = () => Math.floor(Date.now() / 1_000);

let refreshToken: { get: () => string; set: (token: string) => void };
/** What the access token claims. */
let claims: { exp?: number; iat?: number };
/** By how many seconds the identity server's clock is ahead. */
let serverAhead: number;
let refresh: ReturnType<typeof vi.fn<(token: string) => Promise<TokenSet>>>;
/** How long the network is away before each attempt. */
let probeMs: number;
let refreshedAt: number[];
let errors: unknown[];
let refresher: TokenRefresher;

/**
 * Sets the claims of the current access token as a side effect and returns the matching answer.
 * The refresh token in it is the one in the box at that moment.
 */
const issue = (lifetime: number) => {
  const iat = nowInSeconds() + serverAhead;
  claims = { iat, exp: iat + lifetime };
  const count = refreshedAt.length;

  return {
    access_token: `access ${count}`,
    refresh_token: refreshToken.get(),
    id_token: "id",
    expires_in: lifetime,
    claims: () => ({ iat }),
  };
};

beforeEach(() => {
  useFakeTime();
  // Observable because the refresher waits reactively for another refresh token; a plain variable
  // would never wake it.
  const box = observable.box("first");
  refreshToken = { get: () => box.get(), set: (token) => runInAction(() => box.set(token)) };
  claims = {};
  serverAhead = 0;
  probeMs = 0;
  refreshedAt = [];
  errors = [];
  const start = Date.now();
  refresh = vi.fn(async () => {
    refreshedAt.push((Date.now() - start) / 1_000);

    return issue(300);
  });
  refresher = new TokenRefresher({
    getDecodedAccessToken: () => claims,
    getRefreshToken: () => box.get(),
    isAuthenticated: () => true,
    healthCheckUrl: "https://identity",
    getOpenIdClient: async () => ({ refresh }),
    onNewTokens: () => {},
    onRefreshTokenError: (error) => errors.push(error),
    getNetworkStatusIterator: async function* () {
      if (probeMs) {
        await new Promise((resolve) => setTimeout(resolve, probeMs));
      }

      yield { online: true };
    },
    // Resolves on abort too, without an error, so the refresher has to look at its signal after
    // each pause.
    delay: (milliseconds, signal) =>
      new Promise((resolve) => {
        setTimeout(resolve, milliseconds);
        signal && onAbort(signal, resolve as () => void);
      }),
    refreshRequestTimeoutMs: 20_000,
    agent: {},
  });
});

// The last number is the second of the first refresh: 3,600 gives 3,528 and 300 gives 294, both
// 98%, while a token of 20 seconds goes at 14, earlier than that share would say. A clock ahead
// and an expired token lead to second 0.
it.each([
  ["that lives 5 minutes", 300, 0, 294],
  ["that lives 20 seconds", 20, 0, 14],
  ["that lives an hour", 3_600, 0, 3_528],
  ["of a server whose clock is an hour ahead", 300, 3_600, 0],
  ["that has expired", -1, 0, 0],
])("refreshes a token %s in time", async (_name, lifetime, ahead, expected) => {
  serverAhead = ahead;
  issue(lifetime);
  void refresher.start();
  await advanceFakeTime(expected * 1_000 + 1_500);

  expect(refreshedAt).toHaveLength(1);
  expect(Math.abs((refreshedAt[0] ?? 0) - expected)).toBeLessThanOrEqual(1);
  // Gives 0 for equal clocks, since -0 would fail toBe, and -3,600 for a server an hour ahead.
  expect(refresher.timeSkew).toBe(ahead && -ahead);

  // The next one is due by its own lifetime, whatever the clocks say.
  await advanceFakeTime(296_000);
  expect(refreshedAt).toHaveLength(2);
});

it("tries again with longer and longer pauses", async () => {
  const times: number[] = [];
  refresh.mockImplementation(async () => {
    times.push(Date.now());

    if (times.length <= 5) {
      throw new Error("500");
    }

    return issue(300);
  });
  void refresher.refresh();
  await advanceFakeTime(60_000);

  expect(times.slice(1).map((time, index) => time - (times[index] ?? 0))).toEqual([
    100, 200, 400, 800, 1_600,
  ]);
  expect([12, 13, 20].map((count) => refresher.getRetryDelay(count))).toEqual([
    204_800, 300_000, 300_000,
  ]);
});

it("takes no time without a network for a difference of the clocks", async () => {
  refresh.mockRejectedValueOnce(new Error("500"));
  // Each attempt waits 600 seconds for the probe, so two of them with a pause of 0.1 seconds
  // between end at 1,200.1, within the 1,300 that pass below.
  probeMs = 600_000;
  void refresher.refresh();
  await advanceFakeTime(1_300_000);

  expect(refresh).toHaveBeenCalledTimes(2);
  expect(refresher.timeSkew).toBe(0);
});

it("waits for another sign-in once the refresh token is refused, and tells windows at once", async () => {
  refresh.mockRejectedValueOnce(new Error("invalid_grant (revoked)"));
  const waiting = refresher.requestRefresh();
  expect(await waiting).toEqual({ isOk: false, error: "refresh-token-rejected" });
  expect(await refresher.requestRefresh()).toEqual(await waiting);
  await advanceFakeTime(3_600_000);
  expect(refresh).toHaveBeenCalledTimes(1);
  expect(errors).toMatchObject([{ name: "InvalidGrantError" }]);

  refreshToken.set("second");
  await advanceFakeTime(0);
  expect(refresh).toHaveBeenCalledTimes(2);
  const [one, other] = await Promise.all([refresher.requestRefresh(), refresher.requestRefresh()]);

  expect(one).toMatchObject({ isOk: true, value: { refreshToken: "second" } });
  expect(other).toEqual(one);
  expect(refresh.mock.calls.map(([token]) => token)).toEqual(["first", "second", "second"]);
});

it("throws away what it gets for a refresh token that was replaced meanwhile", async () => {
  refresh.mockImplementationOnce(async () => {
    const tokens = issue(300);
    // Replaced after the answer was made, so that answer still carries "first" and must not come
    // out of refresh.
    refreshToken.set("second");

    return tokens;
  });

  expect(await refresher.refresh()).toMatchObject({ refresh_token: "second" });
  expect(errors).toEqual([]);
});

it("stops at once, whatever it waits for, and can start again", async () => {
  refresh.mockRejectedValue(new Error("500"));
  // The catch is attached right away, because the rejection comes while stop is awaited, before
  // anything else would handle it.
  const refreshing = refresher.refresh().catch((error) => error);
  await advanceFakeTime(30_000);
  await refresher.stop();
  expect(isAbortError(await refreshing)).toBe(true);

  // Gives the claims an expiry; without one the first refresh would come after the default minute.
  // The 300 seconds begin here, so the 295 below hold just the refresh at 294.
  issue(300);
  refresh.mockImplementation(async () => issue(300));
  refresh.mockClear();
  const started = refresher.start();
  await advanceFakeTime(295_000);
  expect(refresh).toHaveBeenCalledTimes(1);
  await refresher.stop();
  await started;
});
