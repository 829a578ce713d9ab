/*
 * Checks reading from the cluster: selectors, pages, watches, custom resources and the documents
 * that describe the API. All tests share one cluster and its three labelled ConfigMaps, and later
 * tests add more to the same namespace, so the order of the tests matters. Requests go through
 * `cluster.request`, except where a test needs the raw stream or status, which it gets by `fetch`
 * on the cluster's address.
 */
import { afterAll, beforeAll, describe, expect, it } from "vitest";
import { startCluster, type TestCluster } from "./start-cluster.ts";

let cluster: TestCluster;
let configMaps: string;

/**
 * The cast only narrows the type to the name. The labels are still sent.
 */
const createConfigMap = (name: string, labels = {}) =>
  cluster.create({
    apiVersion: "v1",
    kind: "ConfigMap",
    metadata: { name, labels } as { name: string },
  });

beforeAll(async () => {
  cluster = await startCluster();
  // The path can't be built before the cluster has started, as the namespace is known only then.
  configMaps = `/api/v1/namespaces/${cluster.namespace}/configmaps`;
  await createConfigMap("a", { tier: "web" });
  await createConfigMap("b", { tier: "web", old: "yes" });
  await createConfigMap("c", { tier: "data" });
});
afterAll(() => cluster.stop());

/**
 * Joins the names in the order of the answer, so `a` and `b` become "ab" and a wrong order fails
 * as well. `kube-root-ca.crt` is a ConfigMap that Kubernetes itself puts into namespaces; it would
 * show up wherever a selector excludes something, as in `tier!=web`, which also matches objects
 * without that label.
 */
const readNames = async (query: string) => {
  const { body } = await cluster.request("GET", `${configMaps}?${query}`);

  return body.items
    .map(({ metadata }: { metadata: { name: string } }) => metadata.name)
    .filter((name: string) => name !== "kube-root-ca.crt")
    .join("");
};

it.each([
  ["labelSelector=tier=web", "ab"],
  ["labelSelector=tier=web,!old", "a"],
  ["labelSelector=tier in (data,other)", "c"],
  ["labelSelector=tier!=web", "c"],
  ["fieldSelector=metadata.name=b", "b"],
  ["fieldSelector=metadata.name!=b", "ac"],
])("selects by %s", async (query, names) => {
  expect(await readNames(query)).toBe(names);
});

// Has to run after the selector tests: `a-late` has no `tier`, so `tier!=web` would find it too.
// With `kube-root-ca.crt` there are four objects when the list begins, which makes two pages of
// two.
it("lists in pages", async () => {
  const { body: first } = await cluster.request("GET", `${configMaps}?limit=2`);
  const { resourceVersion, continue: token } = first.metadata;
  // By name this belongs between `a` and `b`. If the second page were cut from the present state,
  // everything behind it would move on by one, and the page would begin with `b` instead of `c`.
  await createConfigMap("a-late");
  const { body: second } = await cluster.request(
    "GET",
    `${configMaps}?limit=2&continue=${encodeURIComponent(token)}`,
  );

  expect(first).toMatchObject({ kind: "ConfigMapList", items: [{}, {}] });
  // The items of a built-in kind's list don't repeat the kind, which follows from the list's own.
  expect(first.items[0]).not.toHaveProperty("kind");
  // The list as it was when it began.
  expect(second).toMatchObject({
    metadata: { resourceVersion },
    items: [{ metadata: { name: "c" } }, {}],
  });
  expect(second.metadata).not.toHaveProperty("continue");
});

describe("a watch", () => {
  // Resolves as soon as the answer's headers are there. `events` then fills in the background, and
  // `ended` settles with the stream: it resolves when the server ends the watch in an orderly way
  // and rejects when the connection breaks.
  const watch = async (query: string) => {
    const answer = await fetch(`${cluster.address}${configMaps}?watch=1&${query}`);
    const events: { type: string; object: { metadata: { name: string }; code?: number } }[] = [];
    const read = async () => {
      // A chunk may stop in the middle of a line. After `{"a":1}` with a line break and `{"b"`,
      // the first part is parsed and `{"b"` waits here until the next chunk completes it. The
      // decoder does the same for characters split between chunks.
      let rest = "";

      for await (const chunk of answer.body?.pipeThrough(new TextDecoderStream()) ?? []) {
        const lines = `${rest}${chunk}`.split("\n");
        // What follows the last line break, which is an empty string when the chunk ends with one.
        rest = lines.pop() ?? "";
        events.push(...lines.map((line) => JSON.parse(line)));
      }
    };

    return { events, ended: read() };
  };

  const getSummary = (events: Awaited<ReturnType<typeof watch>>["events"]) =>
    events.map(({ type, object }) => `${type} ${object.metadata.name}`);

  it("tells what happened since a version, then all that follows, until its time is over", async () => {
    // Its version is the starting point. `one` is created after it but before the watch opens, so
    // its event has to come from the past.
    const { metadata } = await createConfigMap("before");
    await createConfigMap("one", { seen: "yes" });
    const { events, ended } = await watch(
      `resourceVersion=${metadata.resourceVersion}&labelSelector=seen&timeoutSeconds=2`,
    );
    await createConfigMap("unseen");
    const { body: two } = await cluster.request("POST", configMaps, {
      metadata: { name: "two", labels: { seen: "yes" } },
    });
    // `two` carries the version that the POST answered with. The PUT after this one sends neither
    // a version nor labels, so the selector `seen` doesn't match any more.
    await cluster.request("PUT", `${configMaps}/two`, { ...two, data: { changed: "yes" } });
    // Who is selected no longer is gone for the watch.
    await cluster.request("PUT", `${configMaps}/two`, { metadata: { name: "two" } });
    await cluster.request("DELETE", `${configMaps}/one`);
    // The server ends the watch after the two seconds of `timeoutSeconds`, so all changes above
    // have to fit into that time.
    await ended;

    expect(getSummary(events)).toEqual([
      "ADDED one",
      "ADDED two",
      "MODIFIED two",
      "DELETED two",
      "DELETED one",
    ]);
  });

  it("fails on the road when a test says so", async () => {
    // This holds for one request only, so the watch opened next reaches the cluster.
    cluster.answerNext(/watch=1/, 410);
    expect((await fetch(`${cluster.address}${configMaps}?watch=1`)).status).toBe(410);

    // With version 0 a watch begins with an ADDED event for what exists already, so events arrive
    // without any change being made.
    const { events, ended } = await watch("resourceVersion=0");
    await expect.poll(() => events.length).toBeGreaterThan(0);
    const [open] = cluster.getWatches();
    open?.cut();
    await expect(ended).rejects.toThrow();
    // The watch leaves the set when its response has closed, which happens a little after the cut.
    await expect.poll(cluster.getWatches).toHaveLength(0);
  });
});

it("serves custom resources as long as they are defined", async () => {
  // Definitions belong to the whole cluster and not to a namespace. The namespace in the group's
  // name keeps this one apart from those made for other namespaces.
  const group = `${cluster.namespace}.example.com`;
  const objects = `/apis/${group}/v1/namespaces/${cluster.namespace}/ones`;
  await cluster.create({
    apiVersion: "apiextensions.k8s.io/v1",
    kind: "CustomResourceDefinition",
    metadata: { name: `ones.${group}` },
    spec: {
      group,
      scope: "Namespaced",
      names: { plural: "ones", singular: "one", kind: "One", listKind: "OneList" },
      versions: [
        {
          name: "v1",
          served: true,
          storage: true,
          subresources: { status: {} },
          schema: {
            openAPIV3Schema: {
              type: "object",
              properties: {
                spec: { type: "object", properties: { size: { type: "integer" } } },
                status: { type: "object", "x-kubernetes-preserve-unknown-fields": true },
              },
            },
          },
        },
      ],
    },
  });
  // A definition is accepted before its objects are served, so both the path and its description
  // are polled.
  await expect.poll(async () => (await cluster.request("GET", objects)).code).toBe(200);
  await expect
    .poll(async () => (await cluster.request("GET", `/apis/${group}/v1`)).body.resources)
    .toMatchObject([{ name: "ones", kind: "One" }, { name: "ones/status" }]);

  const one = { apiVersion: `${group}/v1`, kind: "One", metadata: { name: "one" } };
  // The schema doesn't know `other`, so the cluster drops it and keeps `size`.
  const { spec } = await cluster.create({ ...one, spec: { size: 1, other: 2 } });
  expect(spec).toEqual({ size: 1 });

  const change = { spec: { size: 2 }, status: { phase: "Ready" } };
  const merge = "application/merge-patch+json";
  // The status subresource takes nothing but the status: the same patch asks for size 2, yet the
  // size stays 1.
  const ofStatus = await cluster.request("PATCH", `${objects}/one/status`, change, merge);
  expect(ofStatus.body).toMatchObject({ spec: { size: 1 }, status: { phase: "Ready" } });
  // An empty object in a merge patch changes nothing, so `phase` stays while the size becomes 2.
  const ofObject = await cluster.request(
    "PATCH",
    `${objects}/one`,
    { ...change, status: {} },
    merge,
  );
  expect(ofObject.body).toMatchObject({ spec: { size: 2 }, status: { phase: "Ready" } });
  const strategic = "application/strategic-merge-patch+json";
  // Strategic merging needs the merge keys of built-in types, so custom resources refuse it.
  expect(await cluster.request("PATCH", `${objects}/one`, change, strategic)).toMatchObject({
    code: 415,
  });

  await cluster.request(
    "DELETE",
    `/apis/apiextensions.k8s.io/v1/customresourcedefinitions/ones.${group}`,
  );
  await expect.poll(async () => (await fetch(`${cluster.address}${objects}`)).status).toBe(404);
});

it("describes all that it serves", async () => {
  const { body: groups } = await cluster.request("GET", "/apis");
  expect(groups.groups).toContainEqual(
    expect.objectContaining({
      name: "autoscaling",
      versions: [
        { groupVersion: "autoscaling/v2", version: "v2" },
        { groupVersion: "autoscaling/v1", version: "v1" },
      ],
      preferredVersion: { groupVersion: "autoscaling/v2", version: "v2" },
    }),
  );

  const { body: core } = await cluster.request("GET", "/api/v1");
  expect(core.resources).toContainEqual(
    expect.objectContaining({
      name: "pods/eviction",
      kind: "Eviction",
      group: "policy",
      version: "v1",
    }),
  );

  const { body: openApi } = await cluster.request("GET", "/openapi/v3/apis/apps/v1");
  const { patch } = openApi.paths["/apis/apps/v1/namespaces/{namespace}/deployments/{name}"];
  expect(patch["x-kubernetes-group-version-kind"]).toEqual({
    group: "apps",
    version: "v1",
    kind: "Deployment",
  });
  // kubectl looks for this parameter to learn whether the server can validate fields itself.
  expect(patch.parameters).toContainEqual(expect.objectContaining({ name: "fieldValidation" }));
});
