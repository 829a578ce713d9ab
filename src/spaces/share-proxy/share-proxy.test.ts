/*
 * Tries the share proxy from end to end. For each test, start() brings up a platform with its
 * relay, a cluster, an agent that joins the two and a signed-in account, and writes the
 * kubeconfig. Requests go by HTTPS to the server named there. The tests get a token from
 * getToken(), hand it to begin() or ask(), and judge by the status, the body and the relay's count
 * of tunnels.
 */
import { once } from "node:events";
import { readFile, stat } from "node:fs/promises";
import type { IncomingMessage } from "node:http";
import { request as requestByHttps } from "node:https";
import { text } from "node:stream/consumers";
import { setTimeout } from "node:timers/promises";
import { expect, it, onTestFinished } from "vitest";
import { parse } from "yaml";
import { directoryForExecutablesInjectionToken } from "#core/application-paths/contracts.ts";
import { getCliPathInjectionToken } from "#shell/command-line/contracts.ts";
import type { PopulationSize } from "#test/cluster/stand-in/population.ts";
import { startStandIn } from "#test/cluster/stand-in/start-stand-in.ts";
import { startAgent } from "#test/platform/agent.ts";
import { startAccount } from "#test/platform/start-account.ts";
import { startPlatform } from "#test/platform/start-platform.ts";
import { substitute } from "#testing/overrides.ts";
import { writeSharedKubeconfigInjectionToken } from "./main/contracts.ts";
import { shareProxyFeature } from "./main/feature.ts";
import { runningProxyInjectable } from "./main/share-proxy.ts";
import { getSharedClusterTokenInjectable } from "./main/token-command.ts";

/**
 * The agent needs the relay's secret and the cluster's kubeconfig, so platform and cluster come
 * first. The cluster is recorded as created by one user while another signs in, so what the tests
 * reach is truly shared.
 */
const start = async (population: PopulationSize = {}) => {
  const [platform, cluster] = await Promise.all([startPlatform(), startStandIn({ population })]);
  onTestFinished(platform.stop);
  onTestFinished(cluster.stop);
  const [space] = platform.records.spaces.filter(({ name }) => name === "shop");
  space?.clusters.push({
    id: "c1",
    name: "prod",
    description: "",
    region: "eu",
    createdById: "id-of-anna",
  });
  const agent = startAgent({
    getRelay: platform.relay.getAddress,
    secret: platform.relay.getSecret("c1"),
    kubeconfig: cluster.kubeconfig,
  });
  onTestFinished(agent.stop);
  const account = await startAccount(platform.environment, [shareProxyFeature], (di) => {
    substitute(di, directoryForExecutablesInjectionToken, Promise.resolve("/opt/ostrel/ostrel"));
    substitute(di, getCliPathInjectionToken, async () => "/opt/ostrel/ostrel-cli");
  });
  await account.signIn("id-of-ben");
  const { main } = account;
  const written = await main.inject(writeSharedKubeconfigInjectionToken)({
    id: "c1",
    name: "prod",
    space: { name: "shop" },
  });
  const path = written.isOk ? written.value : "";
  const kubeconfig = parse(await readFile(path, "utf8"));
  const { server, "certificate-authority-data": authority } = kubeconfig.clusters[0].cluster;
  // Given a ca, Node trusts no other authority, so a request succeeds only if the proxy's
  // certificate fits the kubeconfig.
  const options = { ca: Buffer.from(authority, "base64").toString() };

  const getToken = () => main.inject(getSharedClusterTokenInjectable)("shop", "c1");

  // Resolves when the response's headers are in and leaves the body unread, which lets a test hold
  // up an answer on purpose. Headers passed in win over the default ones.
  const begin = async (requestPath: string, token: string, headers = {}) => {
    const request = requestByHttps(new URL(requestPath, server), {
      ...options,
      // Each connection has a stream of its own.
      agent: false,
      headers: { authorization: `Bearer ${token}`, ...headers },
    });
    request.end();
    const [response] = await once(request, "response");

    return response as IncomingMessage;
  };

  const ask = async (requestPath: string, token: string) => {
    const response = await begin(requestPath, token);

    return { status: response.statusCode, text: await text(response) };
  };

  return { platform, agent, account, path, kubeconfig, getToken, begin, ask };
};

it("leads to a shared cluster, by one tunnel for all who come at once", async () => {
  const { platform, account, path, kubeconfig, getToken, ask } = await start();

  // The mask keeps the permission bits: 0o600 lets only the owner read and write the file.
  expect((await stat(path)).mode & 0o777).toBe(0o600);
  expect(kubeconfig).toMatchObject({
    "current-context": "prod",
    contexts: [{ context: { cluster: "prod", user: "ben", namespace: "default" } }],
    users: [{ user: { exec: { args: ["cohesa", "get-exec-credential", "shop", "c1"] } } }],
  });
  const token = await getToken();
  const answers = await Promise.all(["pods", "nodes"].map((kind) => ask(`/api/v1/${kind}`, token)));
  expect(answers.map(({ status }) => status)).toEqual([200, 200]);
  // The two requests start together, so a count of 1 shows that they share a tunnel rather than
  // open one apiece.
  expect(platform.relay.state.tunnels).toBe(1);
  const { proxy } = account.main.inject(runningProxyInjectable).get() ?? {};
  await expect.poll(() => proxy?.presentUsersForCluster("c1").get()).toEqual(["id-of-ben"]);
});

it("passes on all of an answer, though the cluster has left long before it is read", async () => {
  const { getToken, begin } = await start({ pods: 3_000 });

  const response = await begin("/api/v1/pods", await getToken(), { connection: "close" });
  // Gives the cluster time to send and close before anybody reads. The size and the parsing below
  // then show whether the end of the answer was lost.
  await setTimeout(1_000);
  const read = await text(response);

  expect(read.length).toBeGreaterThan(5_000_000);
  expect(JSON.parse(read).items.length).toBeGreaterThan(3_000);
});

it("keeps a cluster within reach while a client doesn't read what it has asked for", async () => {
  const { platform, account, getToken, begin, ask } = await start({ pods: 20_000 });
  const { relay } = platform;

  const beginUnread = async () => {
    const watch = text(await begin("/api/v1/pods?watch=true", await getToken()));
    // Rather than fall silent, it has its client ask again.
    const endOfWatch = expect(watch).rejects.toThrow();
    // Nobody reads this long answer, so it backs up along the way and holds up the watch that
    // began before it.
    const unread = await begin("/api/v1/pods", await getToken());
    // The failed watch is the sign that the tunnel is held up, so requests made after this meet
    // that state.
    await endOfWatch;

    return unread;
  };

  const unread = await beginUnread();
  expect((await ask("/version", await getToken())).status).toBe(200);
  expect(relay.state.tunnels).toBe(2);
  // The held-up tunnel was left standing beside the second one, so its answer can still be read
  // whole.
  expect(JSON.parse(await text(unread)).items.length).toBeGreaterThan(20_000);

  const left = await beginUnread();
  await ask("/version", await getToken());
  // Signing out must break off an answer that still waits for its reader, not leave it hanging.
  await account.signOut();
  await expect(text(left)).rejects.toThrow();
});

it("takes only tokens that it has given out itself, and not for longer than they are good", async () => {
  const { platform, account, getToken, ask } = await start();
  const { relay } = platform;
  platform.relay.state.lifetime = 1;
  // Made while the lifetime is 1, this token has run out after the pause of 1,100 ms. The 300 set
  // next lets later ones outlast the test.
  const expired = await getToken();
  platform.relay.state.lifetime = 300;
  await setTimeout(1_100);
  // The expiry lies far ahead, so it can't be the reason for the refusal. What is wrong with the
  // token is that it names no algorithm and has an empty signature.
  const claims = { aud: "http://127.0.0.1:9", clusterId: "c1", exp: 9_999_999_999 };
  const encode = (part: object) => Buffer.from(JSON.stringify(part)).toString("base64url");

  // One has run out, one comes from the relay directly and not through getToken(), one is unsigned
  // and one is no token at all.
  for (const token of [
    expired,
    relay.createToken("c1", { id: "id-of-anna" }),
    `${encode({ alg: "none" })}.${encode(claims)}.`,
    "rubbish",
  ]) {
    expect(await ask("/version", token)).toEqual({ status: 401, text: "" });
  }

  // All of them were refused before a tunnel was opened for them.
  expect(relay.state.tunnels).toBe(0);

  const token = await getToken();
  expect((await ask("/version", token)).status).toBe(200);
  await account.signOut();
  expect((await ask("/version", token)).status).toBe(503);
  // The token itself hasn't changed: it gets 503 while nobody is signed in, and 401 once the user
  // is another.
  await account.signIn("id-of-anna");
  expect((await ask("/version", token)).status).toBe(401);
});

it("finds its way again when the relay was cut off and when it has moved", async () => {
  const { platform, getToken, begin, ask } = await start();
  const { relay } = platform;
  const token = await getToken();
  const watch = text(await begin("/api/v1/pods?watch=true", token));
  const { port } = new URL(relay.getAddress());

  // Both are awaited together, so that the rejection of the watch has a handler before the cut
  // causes it.
  await Promise.all([relay.cut(), expect(watch).rejects.toThrow()]);
  // On the same port the relay's address stays as it was, so the old token works again once the
  // tunnel is back.
  await relay.listen(Number(port));
  await expect.poll(async () => (await ask("/version", token)).status).toBe(200);

  await relay.cut();
  await relay.listen();
  // Where the relay is now, only a new token tells.
  await expect.poll(async () => (await ask("/version", token)).status).toBe(401);
  const newToken = await getToken();
  await expect.poll(async () => (await ask("/version", newToken)).status).toBe(200);
});

it("says so when the agent isn't there", async () => {
  const { agent, getToken, ask } = await start();
  agent.stop();

  // agent.stop() isn't awaited and the first answers may differ, so it asks again, each time with
  // a new token, until the message comes.
  await expect
    .poll(async () => (await ask("/version", await getToken())).text)
    .toBe("Cluster Connect not yet ready: The agent isn't connected");
});
