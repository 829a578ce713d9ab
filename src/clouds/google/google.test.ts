import { readdir, readFile } from "node:fs/promises";
import { join } from "node:path";
import { setTimeout } from "node:timers/promises";
import { expect, it, vi } from "vitest";
import type { Container } from "#core/container/di.ts";
import {
  requestFromChannelInjectionToken,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { untilPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { runTokenCommand } from "#test/clouds/run-token-command.ts";
import { createStandInGoogle } from "#test/clouds/stand-in-google.ts";
import { startWithHosts } from "../clouds.fixture.ts";
import { fetchGkeClustersInjectable } from "./clusters/main/clusters.ts";
import { gkeCliCommandsFeature } from "./clusters/main/feature.ts";
import { gkeTokenCommand } from "./clusters/main/token-command.ts";
import {
  gkeAccountAuthStatesInjectionToken,
  gkeAccountsStateInjectionToken,
  gkeAddProjectChannel,
  gkeOauthLoginCancelChannel,
  gkeOauthLoginChannel,
  gkeProjectListingFailuresInjectionToken,
  gkeReauthenticateChannel,
  gkeRemoveProjectChannel,
  gkeRenameProjectChannel,
} from "./contracts.ts";
import { gkeEntityFeature } from "./feature.ts";
import { gkeMainFeature } from "./projects/main/feature.ts";

const accountId = "anna@example.com";

const startWithGoogle = async () => {
  const google = createStandInGoogle();
  const started = await startWithHosts({
    hosts: google.hosts,
    main: [gkeCliCommandsFeature, gkeMainFeature],
    window: [gkeEntityFeature],
  });
  const request = started.window.inject(requestFromChannelInjectionToken);

  /** Signs in, and adds both projects. */
  const addProjects = async () => {
    // Not awaited yet, because the sign-in cannot finish until the browser has done its part.
    // Awaiting it here would hang.
    const login = request(gkeOauthLoginChannel);
    await started.signInInBrowser();
    const signedIn = await login;
    // A failed sign-in adds an empty list, so the test fails at its own expectations and not on a
    // missing value.
    await request(gkeAddProjectChannel, {
      accountId,
      projects: signedIn.isOk ? signedIn.value.projects : [],
    });

    return signedIn;
  };

  const list = async (projectId: string) => {
    // Calls main's function directly, so a test decides when a listing happens and sees its
    // rejection.
    const clusters = await started.main.inject(fetchGkeClustersInjectable)(accountId, projectId);

    return clusters.map(({ name }) => name);
  };

  return { ...started, world: google.world, request, addProjects, list };
};

/**
 * Gives the credential's status if the command printed one, and its error text otherwise, so tests
 * can check success and failure through one call.
 */
const getCredential = async (main: Container) => {
  const { output, errors } = await runTokenCommand(
    main.inject(gkeTokenCommand.configuration),
    accountId,
  );

  return output ? JSON.parse(output).status : errors;
};

it("signs in by the browser, and gives kubectl tokens for the clusters of the added projects", async () => {
  const { main, home, addProjects, list } = await startWithGoogle();

  expect(await addProjects()).toMatchObject({
    value: {
      accountId,
      projects: [{ displayName: "Shop" }, { displayName: "Laboratory" }],
      projectsListing: { kind: "ok" },
    },
  });

  expect(await list("shop-1")).toEqual(["blue"]);
  const folder = join(home, "user-data/cloud-kubeconfigs/google/shop-1");
  // The kubeconfig may be written after the listing has returned, and readdir rejects until the
  // folder exists. Hence the polling and the empty list as a fallback.
  await expect.poll(() => readdir(folder).catch(() => [])).toHaveLength(1);
  expect(await getCredential(main)).toEqual({
    token: expect.stringContaining("token-"),
    expirationTimestamp: expect.any(String),
  });

  // State has to be on disk first, or the search below could pass because nothing was written yet.
  await main.inject(untilPersistedInjectionToken)();
  const files = await readdir(home, { recursive: true, withFileTypes: true });
  // latin1 maps each byte to one character, so binary files can be read too and plain ASCII text
  // in them is still found.
  const texts = await Promise.all(
    files
      .filter((file) => file.isFile())
      .map(({ parentPath, name }) => readFile(join(parentPath, name), "latin1")),
  );
  expect(texts.join()).not.toMatch(/session-anna/);
});

it("goes on waiting when somebody else says that the user has refused", async () => {
  const { request, signInInBrowser } = await startWithGoogle();
  const login = request(gkeOauthLoginChannel);

  await signInInBrowser(async (back) => {
    // The state does not belong to the running sign-in, so the refusal gets a 404 and the sign-in
    // must still succeed afterwards.
    const refusal = new URL(`?error=access_denied&state=guessed`, back);
    expect((await fetch(refusal)).status).toBe(404);
  });

  expect(await login).toMatchObject({ isOk: true });
});

it("keeps nothing of a sign-in that was cancelled while its tokens were on their way", async () => {
  const { main, window, request, signInInBrowser } = await startWithGoogle();
  const login = request(gkeOauthLoginChannel);

  await signInInBrowser();
  // Sent before the login is awaited, so that the cancellation meets a sign-in whose browser part
  // is over but which has not yet been answered.
  window.inject(sendMessageToChannelInjectionToken)(gkeOauthLoginCancelChannel);

  expect(await login).toEqual({
    isOk: false,
    error: { category: "cancelled", message: "Google sign-in cancelled" },
  });
  // Adding projects relies on a finished sign-in, so a refusal here shows that none was left
  // behind, and the empty map shows that no account was stored.
  expect(await request(gkeAddProjectChannel, { accountId, projects: [] })).toMatchObject({
    isOk: false,
  });
  expect((await main.inject(gkeAccountsStateInjectionToken)).size).toBe(0);
});

it("removes a project with its kubeconfigs, also while it is listed, and the account with its last one", async () => {
  const { main, home, world, request, addProjects, list } = await startWithGoogle();
  await addProjects();
  await list("lab-2");
  const folder = join(home, "user-data/cloud-kubeconfigs/google");
  await expect.poll(() => readdir(folder).catch(() => [])).toEqual(["lab-2"]);

  // Removes the project from inside its own listing. The clusters that arrive afterwards must be
  // neither returned nor written.
  world.beforeListing = vi.fn(async () => {
    await request(gkeRemoveProjectChannel, { projectId: "shop-1" });
  });
  expect(await list("shop-1")).toEqual([]);
  // Without this check, an empty list could also mean that Google was never asked.
  expect(world.beforeListing).toHaveBeenCalled();
  // A file that must not appear cannot be polled for, so a late write gets 50 ms to show itself.
  await setTimeout(50);
  expect(await readdir(folder)).toEqual(["lab-2"]);
  // The account still has lab-2 and must go on giving tokens. It goes with that last project
  // below.
  expect(await getCredential(main)).toHaveProperty("token");

  await request(gkeRemoveProjectChannel, { projectId: "lab-2" });
  expect(await readdir(folder)).toEqual([]);
  expect(await getCredential(main)).toBe(
    `Failed to get GKE token: GKE account ${accountId} not found\n`,
  );
});

it("lists clusters while Google changes them, also when their project is renamed meanwhile", async () => {
  const { world, request, addProjects, list } = await startWithGoogle();
  await addProjects();
  world.clusters = { "shop-1": ["blue", "green", "new", "old"] };
  // Blue and green are expected in the list although they are changing or degraded. The one being
  // created and the one being deleted are left out.
  world.statuses = { blue: "RECONCILING", green: "DEGRADED", new: "PROVISIONING", old: "STOPPING" };
  world.beforeListing = async () => {
    // The hook replaces itself first, so the rename happens once however often clusters are
    // listed.
    world.beforeListing = async () => {};
    await request(gkeRenameProjectChannel, { projectId: "shop-1", newName: "Store" });
  };

  expect(await list("shop-1")).toEqual(["blue", "green"]);
});

it("says what keeps a project from being listed", async () => {
  const { main, world, request, addProjects, list, signInInBrowser, logged } =
    await startWithGoogle();
  const authStates = main.inject(gkeAccountAuthStatesInjectionToken);
  const failures = main.inject(gkeProjectListingFailuresInjectionToken);
  await addProjects();

  world.disabledProjects.add("shop-1");
  // The failure must reach the caller and also be recorded for the project, with a message and a
  // link for the user.
  await expect(list("shop-1")).rejects.toThrow("GKE Container API: ");
  expect(failures.get("shop-1")).toMatchObject({
    message: "Kubernetes Engine API is not enabled for this project",
    activationUrl: expect.stringContaining("https://console.developers.google.com/"),
  });

  // Ends the sign-ins on Google's side while main still holds the account, so the next listing
  // finds out.
  world.sessions.clear();
  await expect(list("lab-2")).rejects.toThrow();
  // One failed listing marks the whole account, not just the project that was listed.
  expect(authStates.get(accountId)).toEqual({ kind: "sign-in-required" });
  expect(await getCredential(main)).toContain('"Sign in required" label');

  // Left pending like the first sign-in, since it too waits for the browser.
  const answer = request(gkeReauthenticateChannel, { accountId });
  await signInInBrowser();
  expect(await answer).toMatchObject({ isOk: true });
  expect(authStates.get(accountId)).toEqual({ kind: "ok" });
  // The listing works again without adding the project anew, so signing in again has renewed the
  // stored account.
  expect(await list("lab-2")).toEqual(["red"]);
  // Checked last, so that the logs of the failures and of the second sign-in are covered as well.
  expect(logged.join()).not.toMatch(/session-|token-|GOCSPX/);
});
