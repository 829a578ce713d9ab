/*
 * Takes one ConfigMap through creation, reading, replacement, a refused replacement and deletion.
 * The steps depend on their order, as what creation returned serves first as the base of a change
 * and then as an outdated copy.
 */
import { afterAll, beforeAll, expect, it } from "vitest";
import { startCluster, type TestCluster } from "./start-cluster.ts";

// What the application counts on. It runs on a real cluster too, so that the stand-in does as that does.

let cluster: TestCluster;

beforeAll(async () => {
  cluster = await startCluster();
});
afterAll(() => cluster.stop());

it("keeps objects", async () => {
  const { create, request, namespace } = cluster;
  const path = `/api/v1/namespaces/${namespace}/configmaps/one`;
  const one = { apiVersion: "v1", kind: "ConfigMap", metadata: { name: "one" }, data: { a: "1" } };

  const created = await create(one);
  expect(created).toMatchObject({ ...one, metadata: { namespace, uid: expect.any(String) } });
  expect(await request("GET", path)).toEqual({ code: 200, body: created });

  // A PUT replaces the whole object, so the key `a` has to vanish rather than be merged with `b`.
  const { body: changed } = await request("PUT", path, { ...created, data: { b: "2" } });
  expect(changed).toMatchObject({ data: { b: "2" } });
  expect(changed.data).not.toHaveProperty("a");
  // `created` still carries the resource version from before the change, which makes this a
  // conflict.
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
