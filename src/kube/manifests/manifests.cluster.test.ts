/*
 * Runs resource stacks and the resource applier against a test cluster with a real kubectl. Before
 * each test a new cluster and a new container are made, and the way kubectl is executed is
 * replaced by one that points at that cluster. The tests then go through the public tokens and
 * read the outcome back from the API of the cluster, not from what kubectl wrote.
 */
import { execFile } from "node:child_process";
import { resolve } from "node:path";
import { promisify } from "node:util";
import { beforeEach, expect, it, onTestFinished } from "vitest";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { type PlatformFacts, platformFactsInjectionToken } from "#core/platform/contracts.ts";
import { execKubectlForClusterInjectionToken } from "#storage/child-processes/contracts.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { startCluster, type TestCluster } from "#test/cluster/start-cluster.ts";
import { substitute } from "#testing/overrides.ts";
import { resourceApplierInjectionToken, resourceStackInjectionToken } from "./contracts.ts";
import { resourceStackFeature } from "./feature.ts";

/**
 * The path is resolved from the working directory, so the tests have to start where "resources"
 * lies, with kubectl present for this architecture.
 */
const kubectl = resolve(`resources/${process.arch}/kubectl`);

let cluster: TestCluster;
let di: Container;

beforeEach(async () => {
  cluster = await startCluster();
  // Registered right after the start, so that the cluster stops even if the rest of the setup or
  // the test fails.
  onTestFinished(cluster.stop);
  di = createContainer("main");
  di.permitSideEffects();
  registerFeature(di, loggerFeature, fsMainFeature, resourceStackFeature);
  substitute(di, platformFactsInjectionToken, {
    platform: process.platform,
    productName: "Product",
  } as PlatformFacts);

  // The substitute takes no account of the cluster id, which is why the tests can use "some" for
  // it.
  substitute(
    di,
    execKubectlForClusterInjectionToken,
    Promise.resolve(async ({ args = [], input }) => {
      const running = promisify(execFile)(kubectl, ["--kubeconfig", cluster.kubeconfig, ...args]);
      // Ending stdin matters without input too, as it closes the stream. With "-f -" kubectl reads
      // until this end.
      running.child.stdin?.end(input);

      return (await running).stdout;
    }),
  );
});

const getConfigMaps = async () => {
  const { body } = await cluster.request(
    "GET",
    `/api/v1/namespaces/${cluster.namespace}/configmaps`,
  );

  // Kubernetes itself puts a config map named "kube-root-ca.crt" into namespaces. Keeping names of
  // one letter leaves just those of the tests.
  return body.items.filter(
    ({ metadata }: never) => (metadata as { name: string }).name.length === 1,
  );
};

it("brings the objects of a stack into a cluster, and takes them away again", async () => {
  const stack = di.inject(resourceStackInjectionToken, { clusterId: "some", name: "some-stack" });
  const toManifest = (name: string) =>
    `apiVersion: v1\nkind: ConfigMap\nmetadata: { name: ${name}, namespace: "{{ namespace }}" }\n`;
  // The blank file and the empty document between the two separators must yield no object, so only
  // "a" and "b" arrive.
  const files = [
    { filePath: "some/empty.yaml", contents: "\n" },
    { filePath: "some/a.yaml.hb", contents: `${toManifest("a")}---\n---\n${toManifest("b")}` },
  ];

  // The cluster serves as the template context, and its namespace fills "{{ namespace }}".
  expect(await stack.kubectlApplyResources(files, cluster)).toMatchObject({ isOk: true });
  expect(await getConfigMaps()).toMatchObject(
    ["a", "b"].map((name) => ({
      metadata: {
        name,
        labels: {
          "app.kubernetes.io/name": "some-stack",
          "app.kubernetes.io/managed-by": "Product",
          "app.kubernetes.io/created-by": "resource-stack",
        },
      },
    })),
  );

  expect(await stack.kubectlDeleteResources(files, cluster)).toMatchObject({ isOk: true });
  expect(await getConfigMaps()).toEqual([]);

  expect(
    await stack.kubectlApplyResources([{ filePath: "some/broken.yaml", contents: "a: [" }]),
  ).toEqual({
    isOk: false,
    error: expect.stringMatching(
      /^Failed to apply all of resource stack "some-stack": Failed to render templates: failed to parse yaml for "some\/broken.yaml": ./,
    ),
  });
});

it("takes a manifest as it was copied from a cluster, and patches its object", async () => {
  const applier = di.inject(resourceApplierInjectionToken, "some");
  const { namespace } = cluster;
  // JSON is valid YAML, so this passes as a manifest. The API server refuses to create an object
  // with a resourceVersion, so the test succeeds only if that field is removed.
  const copied = JSON.stringify({
    apiVersion: "v1",
    kind: "ConfigMap",
    metadata: { name: "a", namespace, resourceVersion: "1" },
    data: { some: "text" },
  });

  expect(await applier.create(copied)).toMatchObject({ isOk: true });
  expect(
    await applier.patch({ kind: "ConfigMap", name: "a", namespace }, [
      { op: "replace", path: "/data/some", value: "other text" },
    ]),
  ).toMatchObject({ isOk: true });

  expect(await getConfigMaps()).toMatchObject([{ data: { some: "other text" } }]);

  // As a bare argument this name would be read as an option that sends kubectl to another server,
  // so it has to be refused.
  expect(
    await applier.patch({ kind: "ConfigMap", name: "--server=http://elsewhere" }, []),
  ).toMatchObject({ isOk: false });
});
