import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { beforeEach, expect, it, onTestFinished, vi } from "vitest";
import {
  authTokenStoreStateInjectionToken,
  ostrelIdAccessTokenInjectionToken,
} from "#account/contracts.ts";
import { ostrelIdWindowFeature } from "#account/tokens/page/feature.ts";
import {
  ostrelIdPreferredUsernameInjectionToken,
  ostrelIdUserIdInjectionToken,
} from "#core/account/contracts.ts";
import { ostrelBuildEnvironmentInjectionToken } from "#core/application/contracts.ts";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import type { Container } from "#core/container/di.ts";
import { openLinkInBrowserInjectionToken } from "#core/desktop-operations/contracts.ts";
import { onPowerResumeInjectable } from "#core/desktop-operations/main/contracts.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { persistedStateForMainFeature } from "#storage/persisted-state/main/feature.ts";
import { openSecretStoreInjectionToken } from "#storage/secrets/contracts.ts";
import { visitIdentityServer } from "#test/platform/browser.ts";
import { startPlatform } from "#test/platform/start-platform.ts";
import { connectProcesses } from "#testing/main/connected-processes.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { substitute } from "#testing/overrides.ts";
import { recordLog } from "#testing/record-log.ts";
import { startAuthenticationChannel } from "./contracts.ts";
import { ostrelIdAuthMainFeature } from "./main/feature.ts";

type Platform = Awaited<ReturnType<typeof startPlatform>>;

let platform: Platform;
let main: Container;
let window: Container;
let storePath: string;
const logged: string[] = [];
/** The addresses that were opened in the browser. */
const opened: string[] = [];

beforeEach(async () => {
  platform = await startPlatform();
  onTestFinished(platform.stop);
  const userData = await createTemporaryFolder();
  storePath = join(userData, "extension-store/vovuravarev-ostrel-extension/auth-token-store.json");

  for (const [name, value] of Object.entries(platform.environment)) {
    vi.stubEnv(name, value);
  }

  onTestFinished(() => {
    vi.unstubAllEnvs();
  });
  logged.length = 0;
  opened.length = 0;

  ({ main, window } = await connectProcesses({
    main: [fsMainFeature, persistedStateForMainFeature, ostrelIdAuthMainFeature],
    window: [ostrelIdWindowFeature],
    prepare: (di) => {
      substitute(di, directoryForUserDataInjectionToken, Promise.resolve(userData));
      substitute(di, openSecretStoreInjectionToken, async () => undefined);
      substitute(di, openLinkInBrowserInjectionToken, async (url) => void opened.push(url));
      substitute(di, ostrelBuildEnvironmentInjectionToken, "production");
      substitute(di, onPowerResumeInjectable, () => () => {});
      recordLog(di, logged, "silly");
    },
  }));
  await expect.poll(() => window.inject(authTokenStoreStateInjectionToken).get()).toBeTruthy();
});

const startSignIn = async () => {
  const count = opened.length;
  const outcome = window.inject(requestFromChannelInjectionToken)(startAuthenticationChannel);
  await expect.poll(() => opened.length).toBe(count + 1);

  return { outcome, url: opened.at(-1) as string };
};

it("signs the user in everywhere, whatever else is asked in between", async () => {
  const { outcome, url } = await startSignIn();
  const redirect = new URL(new URL(url).searchParams.get("redirect_uri") as string);

  for (const query of ["code=abc", "code=abc&state=wrong", "state=wrong&error=denied", ""]) {
    expect((await fetch(`${redirect}?${query}`)).status).toBe(404);
  }

  const page = await visitIdentityServer(url, "id-of-anna");

  expect(page.text).toContain("Ostrel Desktop is Running Now. Enjoy!");
  expect(await outcome).toMatchObject({ isOk: true });

  for (const di of [main, window]) {
    await expect.poll(() => di.inject(ostrelIdUserIdInjectionToken).get()).toBe("id-of-anna");
    expect(di.inject(ostrelIdPreferredUsernameInjectionToken).get()).toBe("anna");
  }

  const tokens = JSON.parse(await readFile(storePath, "utf8"));
  expect(tokens).toMatchObject({ expires_in: 300, refreshTokenInvalidGrant: false });

  for (const token of [tokens.access_token, tokens.refresh_token, tokens.id_token]) {
    expect(logged.join("\n")).not.toContain(token);
  }

  await expect(fetch(redirect)).rejects.toThrow();

  await window.inject(authTokenStoreStateInjectionToken).get()?.clear();
  await expect.poll(() => main.inject(ostrelIdAccessTokenInjectionToken).get()).toBe("");
  expect(await readFile(storePath, "utf8")).not.toContain(tokens.refresh_token);
});

it("tells the user in both places why nobody was signed in", async () => {
  const denied = await startSignIn();
  const page = await visitIdentityServer(denied.url, "");

  expect(page.text).toContain("You have denied it");
  expect(await denied.outcome).toMatchObject({
    isOk: false,
    error: { message: "You have denied it" },
  });

  const failed = await startSignIn();
  platform.identity.failures.push({ status: 400, body: { message: "<b>No such code</b>" } });
  const failurePage = await visitIdentityServer(failed.url, "id-of-anna");

  expect(failurePage.text).toContain("&lt;b&gt;No such code");
  expect(await failed.outcome).toMatchObject({ isOk: false });
  expect(main.inject(ostrelIdUserIdInjectionToken).get()).toBeUndefined();
});

it("ends an older sign-in with a new one", async () => {
  const older = await startSignIn();
  const newer = await startSignIn();

  expect(await older.outcome).toMatchObject({ isOk: false, error: { name: "AbortError" } });
  await expect(visitIdentityServer(older.url, "id-of-anna")).rejects.toThrow();

  await visitIdentityServer(newer.url, "id-of-ben");
  expect(await newer.outcome).toMatchObject({ isOk: true });
  expect(main.inject(ostrelIdPreferredUsernameInjectionToken).get()).toBe("ben");
});
