/*
 * Tests the sign-in as a whole against a test platform that has its own identity server. Before
 * each test a new platform starts and then an account, in that order, because the account takes
 * the platform's environment. A test starts a sign-in, which gives it the address to open and a
 * promise of the outcome. It then plays the browser and compares the page, the outcome and what
 * the containers know of the user.
 */
import { execFile } from "node:child_process";
import { once } from "node:events";
import { readFile } from "node:fs/promises";
import { connect, createServer } from "node:net";
import { promisify } from "node:util";
import { beforeEach, expect, it, onTestFinished } from "vitest";
import {
  authTokenStoreStateInjectionToken,
  ostrelIdAccessTokenInjectionToken,
} from "#account/contracts.ts";
import {
  ostrelIdPreferredUsernameInjectionToken,
  ostrelIdUserIdInjectionToken,
} from "#core/account/contracts.ts";
import { getLoopbackAddresses } from "#core/utilities/main/loopback-addresses.ts";
import { visitIdentityServer } from "#test/platform/browser.ts";
import { pathOfRealm } from "#test/platform/identity-server.ts";
import { startAccount } from "#test/platform/start-account.ts";
import { startPlatform } from "#test/platform/start-platform.ts";

let platform: Awaited<ReturnType<typeof startPlatform>>;
let account: Awaited<ReturnType<typeof startAccount>>;

beforeEach(async () => {
  platform = await startPlatform();
  onTestFinished(platform.stop);
  account = await startAccount(platform.environment);
});

it("signs the user in everywhere, whatever else is asked in between", async () => {
  const { main, window, logged, storePath } = account;
  const { outcome, url } = await account.startSignIn();
  // The callback address is itself a parameter of the address that the user opens, so it is
  // unpacked from there.
  const redirect = new URL(new URL(url).searchParams.get("redirect_uri") as string);

  // None of these carries the right state, so they get 404 and must leave the sign-in waiting. The
  // visit below shows that it can still succeed.
  for (const query of ["code=abc", "code=abc&state=wrong", "state=wrong&error=denied", ""]) {
    expect((await fetch(`${redirect}?${query}`)).status).toBe(404);
  }

  const page = await visitIdentityServer(url, "id-of-anna");

  expect(page.text).toContain("Ostrel Desktop is Running Now. Enjoy!");
  expect(await outcome).toMatchObject({ isOk: true });

  for (const di of [main, window]) {
    // The id is polled because it may arrive after the outcome. Once it is there, the name is
    // expected without more waiting.
    await expect.poll(() => di.inject(ostrelIdUserIdInjectionToken).get()).toBe("id-of-anna");
    expect(di.inject(ostrelIdPreferredUsernameInjectionToken).get()).toBe("anna");
  }

  const tokens = JSON.parse(await readFile(storePath, "utf8"));
  expect(tokens).toMatchObject({ expires_in: 300, refreshTokenInvalidGrant: false });

  for (const token of [tokens.access_token, tokens.refresh_token, tokens.id_token]) {
    expect(logged.join("\n")).not.toContain(token);
  }

  // The server is stopped before the outcome is handed out, so by now nothing may answer at the
  // callback address.
  await expect(fetch(redirect)).rejects.toThrow();

  await window.inject(authTokenStoreStateInjectionToken).get()?.clear();
  await expect.poll(() => main.inject(ostrelIdAccessTokenInjectionToken).get()).toBe("");
  // Clearing has to reach the disk as well as the memory, or the refresh token could be used after
  // the user has signed out.
  expect(await readFile(storePath, "utf8")).not.toContain(tokens.refresh_token);
});

it("lets nobody else wait for the browser, and exchanges a code once when the browser comes twice", async () => {
  const { outcome, url } = await account.startSignIn();
  const asked = new URL(url).searchParams;
  const { port } = new URL(asked.get("redirect_uri") as string);

  // The port must be taken on each loopback address. Otherwise another process could listen on a
  // free one and receive the browser's request, code included.
  for (const address of getLoopbackAddresses()) {
    const neighbour = createServer().listen(Number(port), address);
    expect(await once(neighbour, "error")).toMatchObject([{ code: "EADDRINUSE" }]);
  }

  const requests = platform.identity.tokenRequests;
  const callback = `http://localhost:${port}/login?code=some-code&state=${asked.get("state")}`;
  // Both requests leave together, so the second can arrive while the first is still being
  // exchanged. Each gets a page, yet the number of token requests may grow by 1 only.
  const pages = await Promise.all([fetch(callback), fetch(callback)]);

  expect(pages.map(({ status }) => status)).toEqual([200, 200]);
  expect(platform.identity.tokenRequests - requests).toBe(1);
  await outcome;
});

// Only root can start a process under another user id, so the test is skipped for others. Where
// `getuid` doesn't exist, as on Windows, the comparison with 0 fails and skips it too.
it.skipIf(process.getuid?.() !== 0)(
  "lets no other user of the computer answer, who has read the address among the processes",
  async () => {
    const { outcome, url } = await account.startSignIn();
    const asked = new URL(url).searchParams;
    const callback = `${asked.get("redirect_uri")}?code=of-somebody-else&state=${asked.get("state")}`;
    const nobody = { uid: 65_534, gid: 65_534 };
    const requests = platform.identity.tokenRequests;

    // Address and state are both right here. The request differs from a good one in the user who
    // runs the process.
    const { stdout } = await promisify(execFile)("curl", ["--silent", callback], nobody);
    expect(stdout).toBe("This is for another user of this computer.");
    // One who closes at once could be anybody.
    const { port, pathname, search } = new URL(callback);
    const hasty = connect(Number(port), "127.0.0.1").end(
      `GET ${pathname}${search} HTTP/1.1\r\nhost: localhost\r\n\r\n`,
    );
    // An unread reply would keep the socket from closing, so `resume` throws it away and lets
    // `close` come.
    await once(hasty.resume(), "close");
    expect(platform.identity.tokenRequests).toBe(requests);

    // The refused requests must not have used up the sign-in: the user can still finish it.
    await visitIdentityServer(url, "id-of-anna");
    expect(await outcome).toMatchObject({ isOk: true });
  },
);

it("tells the user in both places why nobody was signed in", async () => {
  const denied = await account.startSignIn();
  const page = await visitIdentityServer(denied.url, "");

  expect(page.text).toContain("You have denied it");
  expect(await denied.outcome).toMatchObject({
    isOk: false,
    error: { message: "You have denied it" },
  });

  const failed = await account.startSignIn();
  // The failure has to be queued before the visit, which leads to the exchange. Its message holds
  // markup, which the page must show as text with the angle brackets escaped.
  platform.identity.failures.push({ status: 400, body: { message: "<b>No such code</b>" } });
  const failurePage = await visitIdentityServer(failed.url, "id-of-anna");

  expect(failurePage.text).toContain("&lt;b&gt;No such code");
  expect(await failed.outcome).toMatchObject({ isOk: false });
  expect(account.main.inject(ostrelIdUserIdInjectionToken).get()).toBeUndefined();
});

it("ends an older sign-in with a new one", async () => {
  const older = await account.startSignIn();
  const newer = await account.startSignIn();

  expect(await older.outcome).toMatchObject({ isOk: false, error: { name: "AbortError" } });
  // The older callback server has stopped, so the browser's way back fails even though the
  // identity server would still sign the user in.
  await expect(visitIdentityServer(older.url, "id-of-anna")).rejects.toThrow();

  await visitIdentityServer(newer.url, "id-of-ben");
  expect(await newer.outcome).toMatchObject({ isOk: true });
  expect(account.main.inject(ostrelIdPreferredUsernameInjectionToken).get()).toBe("ben");
});

it("keeps nothing of a sign-in that is cancelled while its code is exchanged", async () => {
  const cancelled = await account.startSignIn();
  const { promise: exchange, resolve: answer } = Promise.withResolvers<void>();
  const handle = platform.handlers[pathOfRealm];
  // Holds back one token request until `answer` is called. It puts the original handler back
  // before it waits, so that the second sign-in's token request passes straight through.
  platform.handlers[pathOfRealm] = async (request, response, url) => {
    if (url.pathname.endsWith("/token")) {
      platform.handlers[pathOfRealm] = handle as never;
      await exchange;
    }

    return handle?.(request, response, url);
  };
  const page = visitIdentityServer(cancelled.url, "id-of-anna");
  // Once the original handler is back, the first exchange has begun, so the second sign-in surely
  // falls in the middle of it.
  await expect.poll(() => platform.handlers[pathOfRealm]).toBe(handle);
  await account.signIn("id-of-ben");
  answer();

  expect((await page).text).toContain("The sign-in was cancelled");
  expect(account.main.inject(ostrelIdPreferredUsernameInjectionToken).get()).toBe("ben");
});
