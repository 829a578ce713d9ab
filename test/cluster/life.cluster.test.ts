/*
 * Checks what a cluster does by itself after a request: running pods, replacing them, collecting
 * what a deleted owner leaves, guarding budgets, emptying namespaces and measuring use. The tests
 * share one cluster and its namespace, so they keep apart by the names and `app` labels of their
 * objects. As such work goes on after the request was answered, most outcomes are polled for.
 */
import { afterAll, beforeAll, describe, expect, it } from "vitest";
import { startCluster, type TestCluster } from "./start-cluster.ts";

let cluster: TestCluster;

beforeAll(async () => {
  cluster = await startCluster();
});
afterAll(() => cluster.stop());

const strategic = "application/strategic-merge-patch+json";
/**
 * Deployments and replica sets belong to the `apps` group, the rest is taken for core.
 * `getPath("deployments", "web")` starts with `/apis/apps/v1`, `getPath("pods")` with `/api/v1`,
 * and the latter loses the slash that the empty name leaves.
 */
const getPath = (plural: string, name = "") =>
  `${/deploy|replica/.test(plural) ? "/apis/apps" : "/api"}/v1/namespaces/${cluster.namespace}/${plural}/${name}`.replace(
    /\/$/,
    "",
  );
/**
 * Drops the status of the response. For a missing object the body is a `Status`, whose own `code`
 * tells of the 404.
 */
const read = async (plural: string, name?: string) =>
  (await cluster.request("GET", getPath(plural, name))).body;
const readPods = async (app: string) =>
  (await cluster.request("GET", `${getPath("pods")}?labelSelector=app=${app}`)).body.items;

/**
 * By default the container isn't started again, so that the pod can come to an end as `Succeeded`
 * or `Failed`.
 */
const runPod = (name: string, command: string, restartPolicy = "Never") =>
  cluster.create({
    apiVersion: "v1",
    kind: "Pod",
    metadata: { name },
    spec: {
      restartPolicy,
      containers: [{ name: "one", image: "one", command: ["sh", "-c", command] }],
    },
  });

/**
 * Resolves once as many pods are ready as were asked for, so callers can list them by the label
 * `app` right away.
 */
const deploy = async (name: string, replicas: number) => {
  const labels = { app: name };
  await cluster.create({
    apiVersion: "apps/v1",
    kind: "Deployment",
    metadata: { name },
    spec: {
      replicas,
      selector: { matchLabels: labels },
      template: { metadata: { labels }, spec: { containers: [{ name: "one", image: "one" }] } },
    },
  });
  await expect
    .poll(async () => (await read("deployments", name)).status.readyReplicas)
    .toBe(replicas);
};

describe("pods", () => {
  it("run, and end as their containers do", async () => {
    const { status } = await runPod("good", "echo one; sleep 1");
    // What creation returns was written before any container could start.
    expect(status).toMatchObject({ phase: "Pending" });
    await runPod("bad", "echo one; echo two; exit 3");
    await expect
      .poll(async () => (await read("pods", "bad")).status)
      .toMatchObject({
        phase: "Failed",
        containerStatuses: [{ state: { terminated: { exitCode: 3 } } }],
      });
    await expect.poll(async () => (await read("pods", "good")).status.phase).toBe("Succeeded");

    const { items } = await read("events");
    expect(items).toContainEqual(
      expect.objectContaining({
        reason: "Started",
        involvedObject: expect.objectContaining({ kind: "Pod", name: "bad" }),
      }),
    );
  });

  it("have logs", async () => {
    await runPod("logs", "while true; do echo one; sleep 0.2; done", "Always");
    await runPod("over", "echo one; echo two; exit 3");
    const readLog = async (name: string, query = "") => {
      // Fetched directly, since a log is plain text while a refusal is a JSON `Status`. Either way
      // a string comes out, which lets the checks below treat both alike.
      const answer = await fetch(`${cluster.address}${getPath("pods", name)}/log?${query}`);

      return answer.ok ? answer.text() : ((await answer.json()) as { message: string }).message;
    };

    await expect.poll(() => readLog("over")).toBe("one\ntwo\n");
    expect(await readLog("over", "tailLines=1")).toBe("two\n");
    // The limit counts bytes, not lines, so it cuts `one` after two letters.
    expect(await readLog("over", "limitBytes=2")).toBe("on");
    expect(await readLog("over", "timestamps=true")).toMatch(/^20\S+Z one\n20\S+Z two\n$/);
    expect(await readLog("over", "container=two")).toContain("container two is not valid");
    // This pod never restarts, so there is no earlier container whose log could be read.
    expect(await readLog("over", "previous=true")).toContain("not found");

    await expect.poll(() => readLog("logs")).toContain("one\none\n");
    // With `tailLines=0` the lines written so far are left out, so what arrives was written while
    // following.
    const followed = await fetch(
      `${cluster.address}${getPath("pods", "logs")}/log?follow=true&tailLines=0`,
    );
    const reader = followed.body?.pipeThrough(new TextDecoderStream()).getReader();
    expect((await reader?.read())?.value).toContain("one\n");
    // The container loops forever, so the response would stay open if it weren't cancelled.
    await reader?.cancel();
  });
});

describe("deployments", () => {
  it("have as many pods as they are scaled to, and new ones after a restart", async () => {
    await deploy("web", 1);
    const path = getPath("deployments", "web");
    const scaled = await cluster.request(
      "PATCH",
      `${path}/scale`,
      { spec: { replicas: 3 } },
      strategic,
    );
    expect(scaled.body).toMatchObject({ kind: "Scale", spec: { replicas: 3 } });
    // Creation makes generation 1 and scaling makes 2. Seeing 2 observed proves that the status is
    // about the new scale.
    await expect
      .poll(async () => (await read("deployments", "web")).status)
      .toMatchObject({ readyReplicas: 3, observedGeneration: 2 });
    const names = (pods: { metadata: { name: string } }[]) => pods.map((pod) => pod.metadata.name);
    const before = names(await readPods("web"));

    // An annotation in the template makes it another template, so the deployment replaces its pods
    // though nothing else about them changed.
    const annotations = { "kubectl.kubernetes.io/restartedAt": "now" };
    await cluster.request(
      "PATCH",
      path,
      { spec: { template: { metadata: { annotations } } } },
      strategic,
    );
    // Three names that weren't there before show that the new pods exist. Old ones may still
    // linger at that point, so the total is awaited separately.
    await expect
      .poll(async () => names(await readPods("web")).filter((name) => !before.includes(name)))
      .toHaveLength(3);
    await expect.poll(async () => (await readPods("web")).length).toBe(3);
  });

  it("take what they own along, first or later, or leave it", async () => {
    for (const [policy, isLeft] of [
      ["Foreground", false],
      ["Background", false],
      ["Orphan", true],
    ] as const) {
      const name = policy.toLowerCase();
      await deploy(name, 1);
      await cluster.request("DELETE", getPath("deployments", name), {
        apiVersion: "v1",
        kind: "DeleteOptions",
        propagationPolicy: policy,
      });
      // An existing deployment has no `code` at its top, so this gives `undefined` until the
      // `Status` of a 404 takes its place.
      await expect.poll(async () => (await read("deployments", name)).code).toBe(404);

      if (isLeft) {
        expect(await readPods(name)).toHaveLength(1);
      } else {
        await expect.poll(async () => (await readPods(name)).length).toBe(0);
      }
    }
  });
});

it("evicts pods as far as budgets allow it", async () => {
  await deploy("kept", 1);
  const [pod] = await readPods("kept");
  await cluster.create({
    apiVersion: "policy/v1",
    kind: "PodDisruptionBudget",
    metadata: { name: "kept" },
    spec: { minAvailable: 1, selector: { matchLabels: { app: "kept" } } },
  });
  const budget = `/apis/policy/v1/namespaces/${cluster.namespace}/poddisruptionbudgets/kept`;
  // The budget must have counted the pod first. With one healthy pod and at least one required, 1
  // - 1 = 0 may go, which is why the eviction below gets a 429.
  await expect
    .poll(async () => (await cluster.request("GET", budget)).body.status.currentHealthy)
    .toBe(1);

  const { name, namespace } = pod.metadata;
  const evict = (apiVersion: string) =>
    cluster.request("POST", `${getPath("pods", name)}/eviction`, {
      apiVersion,
      kind: "Eviction",
      metadata: { name, namespace },
    });
  // An unknown version is refused as a bad request, not on account of the budget.
  expect(await evict("policy/v2")).toMatchObject({ code: 400 });
  expect(await evict("policy/v1")).toMatchObject({
    code: 429,
    body: { reason: "TooManyRequests" },
  });
  // With the budget gone, the same eviction passes.
  await cluster.request("DELETE", budget);
  expect(await evict("policy/v1")).toMatchObject({ code: 201 });
});

it("empties a namespace before it goes", async () => {
  const name = `${cluster.namespace}-gone`;
  await cluster.create({ apiVersion: "v1", kind: "Namespace", metadata: { name } });
  // Gives the namespace something to be emptied of.
  await cluster.create({
    apiVersion: "v1",
    kind: "ConfigMap",
    metadata: { name: "one", namespace: name },
  });
  // Deletion answers while the namespace is still there, merely marked; it is gone when a read
  // gives 404.
  const { body } = await cluster.request("DELETE", `/api/v1/namespaces/${name}`);
  expect(body).toMatchObject({ status: { phase: "Terminating" } });
  await expect
    .poll(async () => (await cluster.request("GET", `/api/v1/namespaces/${name}`)).code)
    .toBe(404);
});

it("measures what nodes and pods use", async () => {
  // Usage comes as quantities such as `250000n` or `12m` for the processor and `2048Ki` for
  // memory. One node that fits is enough for the check.
  const { body } = await cluster.request("GET", "/apis/metrics.k8s.io/v1beta1/nodes");
  expect(body).toMatchObject({
    kind: "NodeMetricsList",
    items: expect.arrayContaining([
      expect.objectContaining({
        usage: {
          cpu: expect.stringMatching(/^\d+[num]?$/),
          memory: expect.stringMatching(/^\d+Ki$/),
        },
      }),
    ]),
  });
});
