import { execFile } from "node:child_process";
import { existsSync } from "node:fs";
import { readdir, readFile } from "node:fs/promises";
import { join } from "node:path";
import { setTimeout } from "node:timers/promises";
import { promisify } from "node:util";
import { autorun } from "mobx";
import { expect, it, onTestFinished } from "vitest";
import type { Container } from "#core/container/di.ts";
import {
  requestFromChannelInjectionToken,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { untilPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { runTokenCommand } from "#test/clouds/run-token-command.ts";
import { createStandInAzure } from "#test/clouds/stand-in-azure.ts";
import { startWithHosts } from "../clouds.fixture.ts";
import { clustersOfAzureSubscriptionInjectable } from "./clusters/main/clusters.ts";
import {
  listAzureSubscriptionsInjectionToken,
  refreshTenantsInjectionToken,
} from "./clusters/main/contracts.ts";
import { azureAksCliCommandsFeature } from "./clusters/main/feature.ts";
import { aksTokenCommand } from "./clusters/main/token-command.ts";
import {
  addAksOrganizationWithClientCredentialsChannel,
  getAzureConfigDirChannel,
  removeAksOrganizationChannel,
} from "./contracts.ts";
import { azureAKSFeature } from "./feature.ts";
import { azureAKSMainFeature } from "./organizations/main/feature.ts";
import {
  cancelAzureSignInChannel,
  loginInteractiveBrowserDeviceChannel,
  reauthenticateChannel,
} from "./sign-in/contracts.ts";
import { azureSsoFeature } from "./sign-in/feature.ts";
import { azureSignInNeededInjectionToken } from "./sign-in/main/contracts.ts";

/**
 * Takes the result of an earlier start as its argument too: `home` and `azure` are picked from it,
 * so the second start meets the same files and the same Azure.
 */
const startWithAzure = async ({
  home,
  azure = createStandInAzure(),
}: {
  readonly home?: string;
  readonly azure?: ReturnType<typeof createStandInAzure>;
} = {}) => {
  const started = await startWithHosts({
    hosts: azure.hosts,
    main: [azureAksCliCommandsFeature, azureAKSMainFeature],
    window: [azureAKSFeature, azureSsoFeature],
    home,
  });

  const signIn = async (authorityHost?: string) => {
    const answer = started.window.inject(requestFromChannelInjectionToken)(
      loginInteractiveBrowserDeviceChannel,
      authorityHost ? { authorityHost } : undefined,
    );
    // The request is pending meanwhile, as it is answered only after the browser has come back.
    await started.signInInBrowser();

    return answer;
  };

  return { ...started, azure, world: azure.world, signIn };
};

/**
 * Refreshes and then gives the ids in the order in which main lists them, on which some tests
 * rely.
 */
const listTenants = async (main: Container) =>
  (await main.inject(refreshTenantsInjectionToken)()).map(({ tenantId }) => tenantId);

/**
 * Gives the status of the credential that the command prints, or its error text where it prints
 * nothing, so a test can check either with one call.
 */
const getCredential = async (main: Container, ...args: readonly string[]) => {
  const { output, errors } = await runTokenCommand(
    main.inject(aksTokenCommand.configuration),
    ...args,
  );

  return output ? JSON.parse(output).status : errors;
};

/**
 * In the order that the token command takes: cluster, resource group, subscription, tenant. The
 * kubeconfigs name them in the same order.
 */
const blue = ["blue", "blue-group", "sub-one", "tenant-one"] as const;

/** Lists the clusters of a subscription for as long as the test runs, as a window does that shows them. */
const watchClusters = (main: Container, id: string) => {
  const clusters = main.inject(clustersOfAzureSubscriptionInjectable, id);
  // The listing is followed only while something observes it. `autorun` does so, and the function
  // it returns ends this with the test.
  onTestFinished(autorun(() => clusters.get()));

  return () => {
    const listed = clusters.get();

    // Undefined while nothing is listed yet or the listing has failed, so that `expect.poll` tries
    // again.
    return listed?.isOk ? listed.value.map(({ name }) => name) : undefined;
  };
};

it("keeps a sign-in over a restart, and gives kubectl what each cluster takes", async () => {
  const first = await startWithAzure();
  expect(await first.signIn()).toMatchObject({ isOk: true });
  expect(await listTenants(first.main)).toEqual(["tenant-one", "tenant-two"]);
  // Without this wait the search below could run before the files are written, and pass for that
  // reason alone.
  await first.main.inject(untilPersistedInjectionToken)();
  const files = await readdir(first.home, { recursive: true, withFileTypes: true });
  // As latin1 each byte becomes one character, so binary files can be searched as well. Folders
  // are left out because they cannot be read as files.
  const texts = await Promise.all(
    files
      .filter((file) => file.isFile())
      .map(({ parentPath, name }) => readFile(join(parentPath, name), "latin1")),
  );
  expect(texts.join()).not.toMatch(/session-anna|"secret"/);

  const { main, world, requests } = await startWithAzure(first);
  // A kubeconfig holds these in base64, while kubectl is given them decoded, hence the plain texts
  // expected below.
  world.clientCertificate = { certificate: btoa("some certificate"), key: btoa("some key") };
  expect(await getCredential(main, ...blue)).toEqual({
    clientCertificateData: "some certificate",
    clientKeyData: "some key",
  });

  // Without the right to the administrator's credential, the same key still has to come.
  world.mayBeAdministrator = false;
  expect(await getCredential(main, ...blue)).toHaveProperty("clientKeyData", "some key");

  world.hasLocalAccounts = false;
  // Emptied so that only the requests of the next call are counted.
  requests.length = 0;
  expect(await getCredential(main, ...blue)).toEqual({
    token: expect.stringContaining("token-"),
    expirationTimestamp: expect.stringMatching(/Z$/),
  });
  // The ending fits the administrator's and the user's action alike, so one match means that just
  // one of the two was asked for.
  expect(requests.filter((request) => request.endsWith("Credential"))).toHaveLength(1);
});

it("lists the clusters of a subscription once for all who watch, with kubeconfigs that know them", async () => {
  const { main, home, requests, signIn, passMinute } = await startWithAzure();
  await signIn();
  await listTenants(main);

  const getNames = watchClusters(main, "tenant-one sub-one");
  // A second watcher of the same id, which must not cause a listing of its own.
  watchClusters(main, "tenant-one sub-one");

  await expect.poll(getNames).toEqual(["blue"]);
  const folder = join(home, "user-data/cloud-kubeconfigs/azure/tenant-one");
  // The kubeconfig is written without the listing waiting for it, so it may come later than the
  // name. A folder that is not there yet counts as empty.
  await expect.poll(() => readdir(folder).catch(() => [])).toHaveLength(1);
  const [file = ""] = await readdir(folder);
  expect(await readFile(join(folder, file), "utf8")).toContain(btoa("some authority"));
  passMinute();
  const countRequests = (end: string) => requests.filter((request) => request.endsWith(end)).length;
  // One listing at the start and one after the minute make two; if each watcher listed for itself,
  // there would be four.
  await expect.poll(() => countRequests("managedClusters")).toBe(2);
  // The authority was kept after the first listing, so the second finds it by tenant and host and
  // asks for no credential.
  expect(countRequests("listClusterUserCredential")).toBe(1);
});

it("removes an organization with all that came with it, and keeps the other of the same sign-in", async () => {
  const { main, window, home, signIn } = await startWithAzure();
  const remove = (tenantId: string) =>
    window.inject(requestFromChannelInjectionToken)(removeAksOrganizationChannel, { tenantId });
  await signIn();
  await listTenants(main);
  await expect.poll(watchClusters(main, "tenant-one sub-one")).toEqual(["blue"]);
  await expect.poll(watchClusters(main, "tenant-two sub-two")).toEqual(["red"]);
  const kubeconfigs = join(home, "user-data/cloud-kubeconfigs/azure");
  // Both folders have to be there before the removal, or the check after it would prove nothing.
  await expect.poll(() => readdir(kubeconfigs).catch(() => [])).toHaveLength(2);

  expect(await remove("tenant-one")).toMatchObject({ isOk: true });

  // Read without polling: the folder must be gone by the time the removal is answered.
  expect(await readdir(kubeconfigs)).toEqual(["tenant-two"]);
  expect(await listTenants(main)).toEqual(["tenant-two"]);

  await signIn();
  // The organization that was removed comes back with a new sign-in, behind the one that stayed.
  expect(await listTenants(main)).toEqual(["tenant-two", "tenant-one"]);

  await remove("tenant-one");
  await remove("tenant-two");
  expect(await listTenants(main)).toEqual([]);
  // With both organizations gone there is no sign-in left for the command to use, so its error
  // text is what comes back.
  expect(await getCredential(main, ...blue)).toContain("No authentication records found");
});

it("asks for a new sign-in when the old one has died, but not when Azure is out of reach", async () => {
  const { main, window, world, signIn, signInInBrowser, logged } = await startWithAzure();
  const signInNeeded = main.inject(azureSignInNeededInjectionToken);
  const list = main.inject(listAzureSubscriptionsInjectionToken);
  await signIn();
  await listTenants(main);

  // An outage makes the listing fail, but the sign-in may still be good, so the user must not be
  // asked for a new one.
  world.isDown = true;
  await expect(list("tenant-two")).rejects.toThrow("503");
  expect(Array.from(signInNeeded)).toEqual([]);

  world.isDown = false;
  // Now Azure answers but no longer knows the session. Only the tenant that was asked for is
  // marked, though both came from the same sign-in.
  world.sessions.clear();
  await expect(list("tenant-two")).rejects.toThrow();
  expect(Array.from(signInNeeded)).toEqual(["tenant-two"]);
  expect(await getCredential(main, "red", "red-group", "sub-two", "tenant-two")).toContain(
    'clicking the lock icon ("SSO required, click to login")',
  );

  // Not awaited here, since it is answered only after the visit in the browser below.
  const answer = window.inject(requestFromChannelInjectionToken)(reauthenticateChannel, {
    tenantId: "tenant-two",
  });
  await signInInBrowser();
  expect(await answer).toMatchObject({ isOk: true });
  expect(Array.from(signInNeeded)).toEqual([]);
  // The record bears the name of tenant-one although tenant-two was asked: one sign-in leads to
  // both organizations.
  expect(await list("tenant-two")).toMatchObject([{ authRecordId: "anna.tenant-one" }]);
  // Covers the whole course above, failures included: neither sessions nor tokens may reach the
  // log.
  expect(logged.join()).not.toMatch(/session-|token-/);
}, 30_000);

it("signs in at a cloud of the user's own, whose tokens it renews there", async () => {
  const { main, requests, signIn } = await startWithAzure();

  expect(await signIn("login.custom.test")).toMatchObject({ isOk: true });

  expect(await listTenants(main)).toEqual(["tenant-one", "tenant-two"]);
  // Makes main fetch a token for tenant-two, which causes the renewal that is looked for next.
  await main.inject(listAzureSubscriptionsInjectionToken)("tenant-two");
  expect(requests).toContain("POST login.custom.test/tenant-two/oauth2/v2.0/token");
  // A single request to the default host would mean that the chosen one was forgotten on the way.
  expect(requests.join()).not.toContain("login.microsoftonline.com");
});

// Only root may start a program as another user. Where the platform has no `getuid`, the
// comparison with 0 fails too and the test is skipped.
it.skipIf(process.getuid?.() !== 0)(
  "lets no other user of the computer end a sign-in",
  async () => {
    const { main, window, signInInBrowser } = await startWithAzure();
    const answer = window.inject(requestFromChannelInjectionToken)(
      loginInteractiveBrowserDeviceChannel,
      undefined,
    );
    await signInInBrowser(async (back) => {
      const asNobody = { uid: 65_534, gid: 65_534 };
      // The other user comes first and with the very address that the browser would use, so the
      // code and the state are right and only the user differs.
      const { stdout } = await promisify(execFile)("curl", ["--silent", back.href], asNobody);
      expect(stdout).toBe("This is for another user of this computer.");
    });

    // The refused visit must not have used up the sign-in: the real browser comes after it and
    // still succeeds.
    expect(await answer).toMatchObject({ isOk: true });
    expect(await listTenants(main)).not.toEqual([]);
  },
);

it("keeps nothing of a sign-in that was cancelled", async () => {
  const { main, window, signInInBrowser } = await startWithAzure();
  const answer = window.inject(requestFromChannelInjectionToken)(
    loginInteractiveBrowserDeviceChannel,
    undefined,
  );
  await signInInBrowser(async () => {
    window.inject(sendMessageToChannelInjectionToken)(cancelAzureSignInChannel);
    // A message has no answer to wait for, so this short pause lets main take the cancellation in
    // before the browser comes back.
    await setTimeout(50);
  });

  expect(await answer).toMatchObject({ error: { message: "Azure sign-in cancelled" } });
  expect(await listTenants(main)).toEqual([]);
});

it("lets a program in by its secret, which no file ever holds", async () => {
  const { main, window } = await startWithAzure();
  const request = window.inject(requestFromChannelInjectionToken);
  const add = (clientSecret: string) =>
    request(addAksOrganizationWithClientCredentialsChannel, {
      tenantId: "tenant-one",
      clientId: "some-program",
      clientSecret,
    });

  // A refused secret must leave no organization behind, which the empty list below shows.
  expect(await add("wrong")).toMatchObject({
    error: { message: expect.stringContaining("Failed to authenticate with Azure.") },
  });
  expect(await listTenants(main)).toEqual([]);

  expect(await add("some-secret")).toMatchObject({ isOk: true });
  await expect.poll(watchClusters(main, "tenant-one sub-one")).toEqual(["blue"]);
  // Its clusters are listed in the application, yet the command prints no credential for them, so
  // `getCredential` gives the explanation instead.
  expect(await getCredential(main, ...blue)).toContain("was added with client credentials");
});

it.runIf(existsSync("/usr/bin/az"))(
  "keeps the command-line tool of each terminal on its own subscription",
  async () => {
    const { main, window, home, certificate, proxy, signIn } = await startWithAzure();
    await signIn();
    await listTenants(main);
    const request = window.inject(requestFromChannelInjectionToken);

    // Works in two steps: the folder is asked for at once, and the tool runs only when the
    // returned function is called.
    const listWithTool = async (tenantId: string, subscriptionId: string) => {
      const folder = await request(getAzureConfigDirChannel, { tenantId, subscriptionId });

      return async () => {
        const { stdout } = await promisify(execFile)(
          "/usr/bin/az",
          ["aks", "list", "--query", "[].name", "--output", "tsv"],
          {
            env: {
              PATH: process.env.PATH,
              HOME: home,
              AZURE_CONFIG_DIR: folder.isOk ? folder.value : "",
              HTTPS_PROXY: proxy,
              REQUESTS_CA_BUNDLE: certificate,
            },
          },
        );

        return stdout;
      };
    };

    // Both folders are made before either is used. If they shared a subscription, the second would
    // win and the first list would show "red".
    const listOne = await listWithTool("tenant-one", "sub-one");
    const listTwo = await listWithTool("tenant-two", "sub-two");

    expect(await listOne()).toBe("blue\n");
    expect(await listTwo()).toBe("red\n");
  },
  60_000,
);
