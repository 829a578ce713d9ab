/*
 * Tests how a cluster's API client addresses, changes and lists objects, against a cluster that is
 * started anew for each test. The requests go through clients injected from a window on that
 * cluster, while the objects to work on are created directly through the cluster helper. The cases
 * cover names that are awkward in a path, objects recreated under the same name, paging, the
 * choice of an API version and the wording of errors.
 */
import { runInAction } from "mobx";
import { beforeEach, describe, expect, it, onTestFinished } from "vitest";
import { createKubeApiForClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { clusterRoleApiInjectionToken } from "#kube/kinds/cluster-role/cluster-role.ts";
import { configMapApiInjectionToken } from "#kube/kinds/config-map/config-map.ts";
import { CronJob } from "#kube/kinds/cron-job/cron-job.ts";
import { type Deployment, deploymentApiInjectionToken } from "#kube/kinds/deployment/deployment.ts";
import { getResourceDescriptor } from "#kube/stores/base-store.ts";
import { startCluster, type TestCluster } from "#test/cluster/start-cluster.ts";
import { createWindowOnCluster } from "#testing/main/window-on-cluster.ts";
import type { KubeApi, KubeApiOptions } from "./kube-api.ts";

const clusterId = "some-cluster";

/**
 * Both are set before each test, so they can be used within a test or a function it calls, but not
 * while the tests are being declared.
 */
let cluster: TestCluster;
let di: ReturnType<typeof createWindowOnCluster>["di"];

beforeEach(async () => {
  cluster = await startCluster();
  // Registered before the window is created, so the cluster is stopped even if that step or the
  // test itself fails.
  onTestFinished(cluster.stop);
  di = createWindowOnCluster(cluster.address).di;
});

it("deletes the object of a name that would end a path, and no other", async () => {
  const api = di.inject(clusterRoleApiInjectionToken, clusterId);
  // Cluster roles have no namespace, so the name of the test's namespace is put in front to keep
  // them apart. An unescaped "?" would begin the query of a URL, and "…-a?b" would then address
  // "…-a".
  const names = ["a", "a?b", "a:b"].map((name) => `${cluster.namespace}-${name}`);

  for (const name of names) {
    await cluster.create({
      apiVersion: "rbac.authorization.k8s.io/v1",
      kind: "ClusterRole",
      metadata: { name },
    });
  }

  // The cluster has roles of its own, so only the names of this test are kept.
  const getNames = async () => {
    const roles = await api.list();

    return roles.map((role) => role.getName()).filter((name) => names.includes(name));
  };

  // The awkward name goes first, while the one it could be cut down to still exists. A wrong path
  // would remove the first name and leave this one.
  await api.delete({ name: names[1] as string });
  expect(await getNames()).toEqual([names[0], names[2]]);

  await api.delete({ name: names[0] as string });
  await api.delete({ name: names[2] as string });
  expect(await getNames()).toEqual([]);
});

it("changes and removes no other object that has got the name of the one that is meant", async () => {
  const api = di.inject(deploymentApiInjectionToken, clusterId);
  const { namespace } = cluster;
  const labels = { app: "web" };
  // With 0 replicas no pod has to start, so the image needn't exist.
  const deployment = {
    apiVersion: "apps/v1",
    kind: "Deployment",
    metadata: { name: "web" },
    spec: {
      replicas: 0,
      selector: { matchLabels: labels },
      template: { metadata: { labels }, spec: { containers: [{ name: "web", image: "web" }] } },
    },
  };
  await cluster.create(deployment);
  // Describes the first deployment. It has to carry more than name and namespace, since those fit
  // the second one just as well.
  const meant = getResourceDescriptor((await api.get({ name: "web", namespace })) as Deployment);
  await api.delete(meant);
  // Deleting may end after the request has been answered. Until the name is free, creating the
  // second deployment would be refused.
  await expect
    .poll(() => api.get({ name: "web", namespace }).catch(() => undefined))
    .toBe(undefined);
  await cluster.create(deployment);

  // Kept as functions, so that each request starts only when its turn comes. The patches cover
  // three formats, of which "json" takes a list of operations instead of a partial object.
  for (const change of [
    () => api.get(meant),
    () => api.delete(meant),
    () => api.patch(meant, { metadata: { labels } }, "merge"),
    () => api.patch(meant, { metadata: { labels } }, "strategic"),
    () => api.patch(meant, [{ op: "add", path: "/metadata/labels", value: labels }], "json"),
    () => api.scaleResource(meant, { spec: { replicas: 1 } }),
  ]) {
    await expect(change()).rejects.toThrow("another has got its name");
  }

  // A rejection alone doesn't prove that nothing happened. Deletion, labels and replicas are what
  // the calls above would have changed.
  const other = (await api.get({ name: "web", namespace })) as Deployment;
  expect([other.getDeletionStart(), other.metadata.labels, other.spec.replicas]).toEqual([
    undefined,
    undefined,
    0,
  ]);
  // With the descriptor of the second deployment, patching and deleting work, so the refusals
  // above were due to the outdated descriptor.
  await api.patch(getResourceDescriptor(other), { metadata: { labels } }, "merge");
  await api.delete(getResourceDescriptor(other));
});

// An empty name would leave the path of the whole collection, and "." or ".." would be resolved
// away as path segments. The rows take the client as a parameter because the container doesn't
// exist yet when this table is built.
it.each([
  ["get", (api: KubeApi) => api.get({ name: "" })],
  ["delete", (api: KubeApi) => api.delete({ name: "" })],
  ["delete ..", (api: KubeApi) => api.delete({ name: "..", namespace: "default" })],
  ["patch", (api: KubeApi) => api.patch({ name: "" }, {})],
  ["scale", (api: KubeApi) => api.scaleResource({ name: "." }, {})],
])("asks nothing of the server to %s what has no name", async (_, request) => {
  await expect(request(di.inject(configMapApiInjectionToken, clusterId))).rejects.toThrow(
    "can't be the name of a ConfigMap",
  );
  // The error could also have come after a request; the empty record shows that none was sent.
  expect(cluster.requests).toEqual([]);
});

it("lists page by page, until the last one or the one that is enough", async () => {
  const api = di.inject(configMapApiInjectionToken, clusterId);
  const { namespace } = cluster;
  // One more than 1,000, so that something is left over when the limited listing below stops.
  const names = Array.from({ length: 1_001 }, (_, index) => `${index}`);

  await Promise.all(
    names.map((name) =>
      cluster.create({ apiVersion: "v1", kind: "ConfigMap", metadata: { name } }),
    ),
  );

  const all = await api.chunkedList({ namespace });
  // Compared as sets, since the order of the list doesn't matter here. Kubernetes itself puts
  // "kube-root-ca.crt" into a namespace at a time of its own, so a total of 1,002 is accepted as
  // well as 1,001.
  expect(new Set(all?.map((item) => item.getName()))).toEqual(
    new Set([...names, ...(all?.length === 1_002 ? ["kube-root-ca.crt"] : [])]),
  );
  // The limit ends the paging but doesn't trim the last page: asking for 600 gives 1,000 items,
  // not 600 and not all 1,001.
  expect(await api.chunkedList({ namespace }, { limit: 600 })).toHaveLength(1_000);

  const controller = new AbortController();
  // Not awaited yet, so that the abort comes while the listing is still under way.
  const aborted = api.chunkedList({ namespace, reqInit: { signal: controller.signal } });
  controller.abort();
  await expect(aborted).rejects.toThrow();
});

describe("a version that the cluster prefers", () => {
  // Gives either the path that was found or the error as text, so each case needs just one
  // comparison.
  const findVersion = async (options: Partial<KubeApiOptions>) => {
    const createKubeApi = di.inject(createKubeApiForClusterInjectionToken);
    const api = createKubeApi(clusterId, CronJob, undefined, options);
    const checked = await api.checkPreferredVersion();

    return checked.isOk ? api.apiBase : String(checked.error);
  };

  it("is found before the first request", async () => {
    const checkPreferredVersion = true;
    const outdated = "/apis/batch/v1beta1/cronjobs";

    expect(await findVersion({ checkPreferredVersion, apiBase: outdated })).toBe(
      "/apis/batch/v1/cronjobs",
    );
    // Nothing serves the first path, so the fallback is tried. It leads to the right group, where
    // its outdated version is again replaced by v1.
    expect(
      await findVersion({
        checkPreferredVersion,
        apiBase: "/apis/nowhere/v1/cronjobs",
        fallbackApiBases: [outdated],
      }),
    ).toBe("/apis/batch/v1/cronjobs");
    // The cluster has the group, but not in the one version allowed here, so no path is left.
    expect(
      await findVersion({ checkPreferredVersion, allowedUsableVersions: { batch: ["v2"] } }),
    ).toBe("Error: Can't find working API for the Kubernetes resource cronjobs");
    // Fallback paths without the version check are answered with an error.
    expect(await findVersion({ fallbackApiBases: [outdated] })).toMatch("must be enabled");
  });

  it("is found anew once the cluster has another", async () => {
    const createKubeApi = di.inject(createKubeApiForClusterInjectionToken);
    const api = createKubeApi(clusterId, CronJob, undefined, { checkPreferredVersion: true });
    // Puts the client in the state of having found v1beta1 earlier. The list request below has to
    // notice that and move to v1 by itself.
    runInAction(() => {
      api.apiVersionPreferred = "v1beta1";
    });

    await api.list({ namespace: cluster.namespace });
    expect(api.apiBase).toBe("/apis/batch/v1/cronjobs");
  });
});

it("tells of a refusal in the server's words", async () => {
  const api = di.inject(configMapApiInjectionToken, clusterId);
  const { namespace } = cluster;

  await expect(api.get({ name: "none", namespace })).rejects.toMatchObject({
    message: 'configmaps "none" not found',
    code: 404,
  });

  // This answer is HTML instead of a status document, so the body itself has to serve as the
  // message, along with the HTTP code.
  cluster.answerNext("configmaps", 502, "<h1>Bad gateway</h1>");
  await expect(api.list()).rejects.toMatchObject({ message: "<h1>Bad gateway</h1>", code: 502 });
});
