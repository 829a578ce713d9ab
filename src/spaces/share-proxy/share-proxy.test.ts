import { once } from "node:events";
import { readFile, stat } from "node:fs/promises";
import { Agent, request as requestByHttps } from "node:https";
import { text } from "node:stream/consumers";
import { expect, it, onTestFinished } from "vitest";
import { parse } from "yaml";
import { directoryForExecutablesInjectionToken } from "#core/application-paths/contracts.ts";
import { getCliPathInjectionToken } from "#shell/command-line/contracts.ts";
import { startStandIn } from "#test/cluster/stand-in/start-stand-in.ts";
import { startAgent } from "#test/platform/agent.ts";
import { startAccount } from "#test/platform/start-account.ts";
import { startPlatform } from "#test/platform/start-platform.ts";
import { substitute } from "#testing/overrides.ts";
import { writeSharedKubeconfigInjectionToken } from "./main/contracts.ts";
import { shareProxyFeature } from "./main/feature.ts";
import { getSharedClusterTokenInjectable } from "./main/token-command.ts";

const start = async () => {
  const [platform, cluster] = await Promise.all([
    startPlatform(),
    startStandIn({ population: {} }),
  ]);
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
  const options = { ca: Buffer.from(authority, "base64").toString() };
  const keptConnections = new Agent({ ...options, keepAlive: true });
  onTestFinished(() => keptConnections.destroy());

  const getToken = () => main.inject(getSharedClusterTokenInjectable)("shop", "c1");

  const ask = async (requestPath: string, token: string) => {
    const request = requestByHttps(new URL(requestPath, server), {
      ...options,
      headers: { authorization: `Bearer ${token}` },
    });
    request.end();
    const [response] = await once(request, "response");

    return { status: response.statusCode, text: await text(response) };
  };

  return { platform, agent, account, path, kubeconfig, getToken, ask };
};

it("leads to a shared cluster", async () => {
  const { path, kubeconfig, getToken, ask } = await start();

  expect((await stat(path)).mode & 0o777).toBe(0o600);
  expect(kubeconfig).toMatchObject({
    "current-context": "prod",
    contexts: [{ context: { cluster: "prod", user: "ben", namespace: "default" } }],
  });
  const token = await getToken();
  const pods = await ask("/api/v1/pods", token);
  expect(JSON.parse(pods.text).items.length).toBeGreaterThan(5);
});
