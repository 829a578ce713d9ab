/*
 * Checks how the cluster treats a user who may only get and list pods in one namespace. The user
 * is made once, and `ask` sends requests with that user's token straight to the cluster's address,
 * so that the status codes can be compared. The first test tries paths inside and outside these
 * rights; the second has the cluster itself say what is allowed.
 */
import { afterAll, beforeAll, expect, it } from "vitest";
import { startCluster, type TestCluster } from "./start-cluster.ts";

let cluster: TestCluster;
let token: string;

beforeAll(async () => {
  cluster = await startCluster();
  const read = { verbs: ["get", "list"], apiGroups: [""], resources: ["pods"] };
  ({ token } = await cluster.createUser({ within: { [cluster.namespace]: [read] } }));
});
afterAll(() => cluster.stop());

/**
 * Sends a GET, or a POST when there is a review. The default for `shown` is evaluated at each
 * call, so it picks up the token that `beforeAll` sets later.
 */
const ask = (path: string, review?: object, shown = token) =>
  fetch(`${cluster.address}${path}`, {
    headers: { authorization: `Bearer ${shown}`, "content-type": "application/json" },
    ...(review && { method: "POST", body: JSON.stringify(review) }),
  });

it("lets users do what they may, and nothing else", async () => {
  const { namespace } = cluster;
  const forbidden = await ask("/api/v1/namespaces");
  expect(forbidden.status).toBe(403);
  expect(await forbidden.json()).toMatchObject({
    reason: "Forbidden",
    message: expect.stringContaining('cannot list resource "namespaces" in API group ""'),
  });

  expect((await ask(`/api/v1/namespaces/${namespace}/pods`)).status).toBe(200);
  // Lists the pods of all namespaces, which a right within one namespace doesn't cover.
  expect((await ask("/api/v1/pods")).status).toBe(403);
  expect((await ask(`/api/v1/namespaces/${namespace}/secrets`)).status).toBe(403);
  // An unknown token means that nobody is known to be asking, hence 401 and not 403.
  expect((await ask("/api/v1/namespaces", undefined, "other")).status).toBe(401);
  // Everybody may see what is served.
  expect((await ask("/apis")).status).toBe(200);
  expect((await ask("/version")).status).toBe(200);
});

it("tells users what they may do", async () => {
  const apiVersion = "authorization.k8s.io/v1";
  const { namespace } = cluster;
  const review = async (kind: string, spec: object) => {
    const answer = await ask(`/apis/${apiVersion}/${kind.toLowerCase()}s`, {
      apiVersion,
      kind,
      spec,
    });
    // A review counts as created whatever its outcome. A refusal shows in `status.allowed`, not in
    // the code.
    expect(answer.status).toBe(201);

    return answer.json();
  };
  const resourceAttributes = { verb: "list", resource: "pods", namespace };

  expect(await review("SelfSubjectAccessReview", { resourceAttributes })).toMatchObject({
    kind: "SelfSubjectAccessReview",
    status: { allowed: true },
  });
  expect(
    await review("SelfSubjectAccessReview", {
      resourceAttributes: { ...resourceAttributes, verb: "delete" },
    }),
  ).toMatchObject({ status: { allowed: false } });

  const { status } = await review("SelfSubjectRulesReview", { namespace });
  expect(status.resourceRules).toContainEqual({
    verbs: ["get", "list"],
    apiGroups: [""],
    resources: ["pods"],
  });
});
