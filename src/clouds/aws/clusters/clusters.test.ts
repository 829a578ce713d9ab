import { readdir } from "node:fs/promises";
import { join } from "node:path";
import { setTimeout } from "node:timers/promises";
import { autorun } from "mobx";
import { expect, it, onTestFinished, vi } from "vitest";
import type { Container } from "#core/container/di.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { startWithAws } from "../aws.fixture.ts";
import { listAwsProfilesChannel, reloadAwsCredentialsStatusChannel } from "../contracts.ts";
import { awsCredentialStatusInjectionToken } from "./main/contracts.ts";
import { clustersOfAwsProfileInjectable } from "./main/profile-clusters.ts";

const credentials = `[work]
aws_access_key_id = AKIAWORK
aws_secret_access_key = some-secret
`;

/** Lists the clusters of a profile for as long as the test runs, as a window does that shows them. */
const watchClusters = (di: Container, profileName = "work") => {
  const clusters = di.inject(clustersOfAwsProfileInjectable, profileName);
  onTestFinished(autorun(() => clusters.get()));

  return () =>
    clusters
      .get()
      .map(({ metadata }) => metadata.name)
      .toSorted();
};

it("lists all clusters of all regions, each with a kubeconfig for as long as it is there", async () => {
  const { main, world, home, requests, passMinute } = await startWithAws({ credentials });
  const many = Array.from({ length: 250 }, (_, index) => `cluster-${index}`);
  world.clusters = { "eu-north-1": ["blue"], "us-east-1": many };

  const getNames = watchClusters(main);

  await expect
    .poll(getNames)
    .toEqual(
      expect.arrayContaining(["blue (eu-north-1)", ...many.map((name) => `${name} (us-east-1)`)]),
    );
  expect(getNames()).toHaveLength(251);
  const getKubeconfigs = () => readdir(join(home, "user-data/cloud-kubeconfigs")).catch(() => []);
  await expect.poll(getKubeconfigs).toHaveLength(251);
  expect(requests.filter((request) => request.endsWith("/clusters"))).toHaveLength(4);

  world.clusters = { "eu-north-1": ["blue"] };
  passMinute();
  await expect.poll(getKubeconfigs).toHaveLength(1);
});

it("goes on with what it listed last, and asks no region again that is forbidden", async () => {
  const { main, world, requests, passMinute } = await startWithAws({ credentials });
  world.regions = ["eu-north-1", "eu-west-1", "us-east-1"];
  world.clusters = { "eu-north-1": ["blue"], "us-east-1": ["green"] };
  world.forbiddenRegions.add("eu-west-1");
  const getNames = watchClusters(main);
  await expect.poll(getNames).toEqual(["blue (eu-north-1)", "green (us-east-1)"]);

  world.clusters = { "eu-north-1": [], "us-east-1": ["green", "red"] };
  world.failingRegions.add("eu-north-1");
  passMinute();
  await expect
    .poll(getNames)
    .toEqual(["blue (eu-north-1)", "green (us-east-1)", "red (us-east-1)"]);
  const { entityStatus } = main.inject(awsCredentialStatusInjectionToken, "work");
  await expect
    .poll(() => entityStatus.get())
    .toMatchObject({ reason: "Listing failed", message: expect.stringContaining("eu-north-1") });

  world.failingRegions.clear();
  passMinute();
  await expect.poll(getNames).toEqual(["green (us-east-1)", "red (us-east-1)"]);
  await expect.poll(() => entityStatus.get().reason).toBe("");
  expect(requests.filter((request) => request === "eks eu-west-1 /clusters")).toHaveLength(1);
});

it("says why a profile may list no clusters, and asks again once the user or new credentials do", async () => {
  const role =
    "[profile ops]\nsource_profile = work\nrole_arn = arn:aws:iam::444455556666:role/ops\n";
  const { main, window, world, requests, passMinute } = await startWithAws({
    credentials,
    config: role,
  });
  world.forbiddenRegions = new Set(world.regions);
  const getNames = watchClusters(main, "ops");
  const { entityStatus } = main.inject(awsCredentialStatusInjectionToken, "ops");
  const refusal = {
    reason: "No access",
    message: expect.stringContaining("An explicit deny in a service control policy"),
  };
  await expect.poll(() => entityStatus.get()).toMatchObject(refusal);
  const countListings = () => requests.filter((request) => request.endsWith("/clusters")).length;
  const count = countListings();
  passMinute();
  await setTimeout(100);
  expect([countListings(), entityStatus.get()]).toMatchObject([count, refusal]);

  world.forbiddenRegions.delete("us-east-1");
  await window.inject(requestFromChannelInjectionToken)(reloadAwsCredentialsStatusChannel, "ops");
  await expect.poll(() => entityStatus.get().reason).toBe("");
  expect(countListings()).toBeGreaterThan(count);

  // The role's credentials are renewed by themselves, and nothing is said of that.
  world.forbiddenRegions.clear();
  world.sessions.clear();
  const told: string[] = [];
  onTestFinished(autorun(() => told.push(entityStatus.get().reason)));
  vi.spyOn(Date, "now").mockReturnValue(Date.now() + 60_000);
  onTestFinished(() => void vi.restoreAllMocks());
  passMinute();
  await expect.poll(getNames).toEqual(["blue (eu-north-1)"]);
  expect(told.join("")).toBe("");
});

it("knows profiles as the tool of AWS does: by two words, and with a role whose keys are their own", async () => {
  const keys = "aws_access_key_id = AKIAWORK\naws_secret_access_key = some-secret\n";
  const { main, window } = await startWithAws({
    credentials: `[two words]\n${keys}[own]\n${keys}`,
    config: `[profile "two words"]
region = eu-north-1
[profile own]
source_profile = own
role_arn = arn:aws:iam::444455556666:role/ops
[profile other]
source_profile = own
role_arn = arn:aws:iam::444455556666:role/other
`,
  });
  const listed = await window.inject(requestFromChannelInjectionToken)(listAwsProfilesChannel);
  const names = listed.isOk ? listed.value.map(({ name }) => name) : [];
  expect(names.toSorted()).toEqual(["other", "own", "two words"]);

  for (const name of names) {
    await expect.poll(watchClusters(main, name)).toEqual(["blue (eu-north-1)"]);
  }
});

it("asks again for clusters that AWS was asked about too often, and says which are being created", async () => {
  const { main, world } = await startWithAws({ credentials });
  world.clusters = { "eu-north-1": ["blue", "green", "odd", "red"] };
  world.creating.add("green");
  world.throttled.set("red", 3);
  world.unreadable.add("odd");

  await expect
    .poll(watchClusters(main))
    .toEqual(["blue (eu-north-1)", "green (eu-north-1) is being created", "red (eu-north-1)"]);
  const { entityStatus } = main.inject(awsCredentialStatusInjectionToken, "work");
  await expect
    .poll(() => entityStatus.get().message)
    .toBe("eu-north-1: 1 cluster is missing (odd): Out of order");
});

it("shows the clusters of all other regions when one hangs", async () => {
  const createSignal = AbortSignal.timeout;
  vi.spyOn(AbortSignal, "timeout").mockImplementation(() => createSignal(500));
  onTestFinished(() => void vi.restoreAllMocks());
  const { main, world } = await startWithAws({ credentials });
  world.hangingRegions.add("us-east-1");

  const getNames = watchClusters(main);

  await expect.poll(getNames).toEqual(["Loading...", "blue (eu-north-1)"]);
  await expect.poll(getNames).toEqual(["blue (eu-north-1)"]);
});

it.each([
  [
    "Sign in",
    "[profile work]\nsso_account_id = 1\nsso_role_name = a\nsso_start_url = https://x\nsso_region = eu-north-1\n",
  ],
  [
    "New keys needed",
    "[profile work]\naws_access_key_id = a\naws_secret_access_key = b\naws_session_token = old\n",
  ],
])(
  'says "%s" of a profile that can\'t list, which asks nothing of AWS that it knows',
  async (reason, config) => {
    const { main } = await startWithAws({ config });

    const getNames = watchClusters(main);

    const { entityStatus } = main.inject(awsCredentialStatusInjectionToken, "work");
    await expect.poll(() => entityStatus.get().reason).toBe(reason);
    expect(getNames()).toEqual([]);
  },
);

it("asks AWS nothing while nobody looks", async () => {
  const { main, requests, passMinute } = await startWithAws({ credentials });
  const clusters = main.inject(clustersOfAwsProfileInjectable, "work");
  const stop = autorun(() => clusters.get());
  await expect
    .poll(() => clusters.get())
    .toMatchObject([{ metadata: { name: "blue (eu-north-1)" } }]);
  stop();
  const before = requests.length;

  for (let minute = 0; minute < 5; minute += 1) {
    passMinute();
    await setTimeout(20);
  }

  expect(requests).toHaveLength(before);
});
