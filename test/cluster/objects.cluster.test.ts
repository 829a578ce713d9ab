/*
 * Checks how the API keeps objects, completes them and turns down bad requests. The tests share
 * one cluster and derive their objects from the constants below. Refusals are a table of requests
 * with the code and reason expected, and some of its rows need the two objects named `there`,
 * created before them.
 */
import { afterAll, beforeAll, describe, expect, it } from "vitest";
import { startCluster, type TestCluster } from "./start-cluster.ts";

// What the application counts on. It runs on a real cluster too, so that the stand-in does as that does.

let cluster: TestCluster;

beforeAll(async () => {
  cluster = await startCluster();
});
afterAll(() => cluster.stop());

const configMap = { apiVersion: "v1", kind: "ConfigMap" };
const template = {
  metadata: { labels: { app: "one" } },
  spec: { containers: [{ name: "one", image: "one" }] },
};
/**
 * Without replicas it never starts a pod. Its selector matches the labels of the template, as the
 * API demands, so that a refusal below comes from the one thing a row alters.
 */
const deployment = {
  apiVersion: "apps/v1",
  kind: "Deployment",
  spec: { replicas: 0, selector: { matchLabels: { app: "one" } }, template },
};

it("keeps objects", async () => {
  const { create, request, namespace } = cluster;
  const path = `/api/v1/namespaces/${namespace}/configmaps/one`;
  const one = { ...configMap, metadata: { name: "one" }, data: { a: "1" } };

  const created = await create(one);
  expect(created).toMatchObject({ ...one, metadata: { namespace, uid: expect.any(String) } });
  expect(await request("GET", path)).toEqual({ code: 200, body: created });

  // Built on `created`, whose resource version is still current here, so the replacement is
  // accepted.
  const { body: changed } = await request("PUT", path, { ...created, data: { b: "2" } });
  expect(changed).toMatchObject({ data: { b: "2" } });
  expect(changed.data).not.toHaveProperty("a");
  // The same version is outdated by now, and the cluster must not let the older copy overwrite the
  // newer one.
  expect(await request("PUT", path, created)).toMatchObject({
    code: 409,
    body: { kind: "Status", reason: "Conflict" },
  });

  expect(await request("DELETE", path)).toMatchObject({ code: 200, body: { status: "Success" } });
  expect(await request("GET", path)).toMatchObject({
    code: 404,
    body: { reason: "NotFound", message: 'configmaps "one" not found' },
  });
});

it("fills in what an object leaves out", async () => {
  // The image `one` has no tag, which means `latest`, and for that the pull policy defaults to
  // `Always`. With another tag it would be `IfNotPresent`.
  const { spec, metadata } = await cluster.create({
    ...deployment,
    metadata: { name: "defaults" },
  });
  expect(metadata).toMatchObject({ generation: 1 });
  expect(spec).toMatchObject({
    strategy: { type: "RollingUpdate" },
    template: { spec: { restartPolicy: "Always", containers: [{ imagePullPolicy: "Always" }] } },
  });

  // Neither the role nor the user names its API group, and both have to come back with that of
  // RBAC.
  const binding = await cluster.create({
    apiVersion: "rbac.authorization.k8s.io/v1",
    kind: "RoleBinding",
    metadata: { name: "defaults" },
    roleRef: { kind: "Role", name: "one" },
    subjects: [{ kind: "User", name: "one" }],
  });
  expect(binding).toMatchObject({
    roleRef: { apiGroup: "rbac.authorization.k8s.io" },
    subjects: [{ apiGroup: "rbac.authorization.k8s.io" }],
  });
});

describe("what it refuses", () => {
  beforeAll(async () => {
    // A ConfigMap to collide with and to patch, and a deployment whose selector a row tries to
    // change.
    await cluster.create({ ...configMap, metadata: { name: "there" } });
    await cluster.create({ ...deployment, metadata: { name: "there" } });
  });

  const there = { ...configMap, metadata: { name: "there" } };
  // The table is built while tests are collected, before `cluster` is set. The namespace is
  // therefore a placeholder, filled in when a row runs.
  const deployments = "/apis/apps/v1/namespaces/NAMESPACE/deployments";
  const configMaps = "/api/v1/namespaces/NAMESPACE/configmaps";
  // Lays the given fields over a valid spec. A field given as `undefined` disappears in JSON,
  // which is how the row with a missing selector works.
  const withSpec = (spec: object, name = "other") => ({
    ...deployment,
    metadata: { name },
    spec: { ...deployment.spec, ...spec },
  });

  // A row holds its title, method, path, code, reason, and perhaps a body and the content type of
  // a patch. Most rows break a single rule. The change of a fixed selector, for one, alters the
  // template's labels along with it, so that the two still agree and only the selector's
  // immutability is left to refuse it.
  it.each<[string, string, string, number, string, object?, string?]>([
    ["an existing name", "POST", configMaps, 409, "AlreadyExists", there],
    ["an invalid name", "POST", configMaps, 422, "Invalid", { metadata: { name: "A b" } }],
    ["no name", "POST", configMaps, 422, "Invalid", {}],
    ["another kind", "POST", configMaps, 400, "BadRequest", withSpec({})],
    ["another namespace", "POST", configMaps, 400, "BadRequest", { metadata: { namespace: "a" } }],
    [
      "a value of another type",
      "POST",
      deployments,
      400,
      "BadRequest",
      withSpec({ replicas: "a" }),
    ],
    ["a missing field", "POST", deployments, 422, "Invalid", withSpec({ selector: undefined })],
    [
      "a selector for other pods",
      "POST",
      deployments,
      422,
      "Invalid",
      withSpec({ selector: { matchLabels: { app: "two" } } }),
    ],
    [
      "an unknown field, if asked to",
      "POST",
      `${deployments}?fieldValidation=Strict`,
      400,
      "BadRequest",
      withSpec({ replica: 1 }),
    ],
    [
      "to change what is fixed",
      "PATCH",
      `${deployments}/there`,
      422,
      "Invalid",
      {
        spec: {
          selector: { matchLabels: { app: "two" } },
          template: { metadata: { labels: { app: "two" } } },
        },
      },
      "application/merge-patch+json",
    ],
    [
      "a patch for another object",
      "PATCH",
      `${configMaps}/there`,
      422,
      "Invalid",
      { metadata: { uid: "other" } },
      "application/merge-patch+json",
    ],
    [
      "a patch for an older version",
      "PATCH",
      `${configMaps}/there`,
      409,
      "Conflict",
      { metadata: { resourceVersion: "1" } },
      "application/merge-patch+json",
    ],
    [
      "a patch whose test fails",
      "PATCH",
      `${configMaps}/there`,
      422,
      "Invalid",
      [{ op: "test", path: "/metadata/name", value: "other" }],
      "application/json-patch+json",
    ],
    [
      "a namespace that isn't there",
      "POST",
      "/api/v1/namespaces/none/configmaps",
      404,
      "NotFound",
      there,
    ],
    ["an unknown kind", "GET", "/api/v1/ones", 404, "NotFound"],
    [
      "a field that can't be selected by",
      "GET",
      `${configMaps}?fieldSelector=data=1`,
      400,
      "BadRequest",
    ],
  ])("%s", async (_, method, path, code, reason, body, type) => {
    const answer = await cluster.request(
      method,
      path.replace("NAMESPACE", cluster.namespace),
      body,
      type,
    );
    // The code is compared twice, as the status of the response and inside the `Status` object.
    // The message must merely exist, so its wording is free to differ.
    expect(answer).toMatchObject({ code, body: { kind: "Status", code, reason } });
    expect(answer.body.message).toBeTruthy();
  });
});
