/*
 * Checks the resource tokens against a cluster that each test starts for itself and reaches
 * through the container of a window. The first test follows one kind in a fixed order: not served,
 * defined, created, read as a list and by itself, followed and patched, where each step needs the
 * one before. The second narrows the reading to one namespace by overriding two tokens.
 */
import { computed, observable } from "mobx";
import { expect, it, onTestFinished } from "vitest";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { readOnce } from "#core/subscribables/contracts.ts";
import { clusterIsGlobalWatchEnabledInjectionToken } from "#kube/clusters/contracts.ts";
import {
  getKubeResourceKind,
  getKubernetesApiVersion,
  kubeResourceInjectionToken,
  kubeResourceKindIsServedInjectionToken,
  kubeResourcesInjectionToken,
  patchKubeResourceInjectionToken,
} from "#kube/kind-registry/contracts.ts";
import { allNamespacesInjectionToken } from "#kube/namespaces/contracts.ts";
import { startCluster } from "#test/cluster/start-cluster.ts";
import { createWindowOnCluster } from "#testing/main/window-on-cluster.ts";
import { kubeResourceFeature } from "./feature.ts";

const clusterId = "some-cluster";

it("reads, follows and changes what a custom resource definition has brought", async () => {
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  const { di } = createWindowOnCluster(cluster.address);
  registerFeature(di, kubeResourceFeature);

  const { namespace } = cluster;
  // Definitions belong to the whole cluster, not to a namespace. With the namespace in the group,
  // tests that have different namespaces don't define the same kind.
  const group = `${namespace}.example.com`;
  const kind = getKubeResourceKind("Widget");
  const version = getKubernetesApiVersion(`${group}/v1`);
  const schema = { type: "object", "x-kubernetes-preserve-unknown-fields": true };
  const isServed = () =>
    readOnce(di.inject(kubeResourceKindIsServedInjectionToken)(kind, version, clusterId));

  expect(await isServed()).toBe(false);
  await cluster.create({
    apiVersion: "apiextensions.k8s.io/v1",
    kind: "CustomResourceDefinition",
    metadata: { name: `widgets.${group}` },
    spec: {
      group,
      scope: "Namespaced",
      names: { plural: "widgets", singular: "widget", kind: "Widget", listKind: "WidgetList" },
      versions: [{ name: "v1", served: true, storage: true, schema: { openAPIV3Schema: schema } }],
    },
  });
  // Vitest runs these hooks in reverse order, so the definition goes before the cluster is
  // stopped. Its widgets go with it.
  onTestFinished(async () => {
    await cluster.request(
      "DELETE",
      `/apis/apiextensions.k8s.io/v1/customresourcedefinitions/widgets.${group}`,
    );
  });

  const create = (name: string) =>
    cluster.create({ apiVersion: version, kind: "Widget", metadata: { name }, spec: { size: 1 } });
  // A server needs a moment until it serves a new kind. String turns a rejection into text, which
  // isn't "Widget", so the poll tries again.
  await expect
    .poll(() => create("one").then(({ kind: created }) => created, String))
    .toBe("Widget");

  const all = di
    .inject(kubeResourcesInjectionToken)(kind, version, clusterId, namespace)
    .subscribe();
  const one = di
    .inject(kubeResourceInjectionToken)(kind, version, clusterId, { name: "one", namespace })
    .subscribe();
  onTestFinished(() => void [all, one].map(({ dispose }) => dispose()));
  // What this resolves to stays live: the same widgets.get() shows the second widget later on.
  const widgets = await all.value;
  const widget = (await one.value).get();
  expect(widgets.get()).toEqual([widget]);

  await create("two");
  await expect
    .poll(() => widgets.get().map(({ metadata }) => metadata.name))
    .toEqual(["one", "two"]);
  // The list and the single object are both subscribed to here, and they share one watch.
  expect(cluster.getWatches()).toHaveLength(1);

  const patch = (uid: string, resourceVersion?: string) =>
    di.inject(patchKubeResourceInjectionToken)(
      kind,
      version,
      clusterId,
      { name: "one", namespace, uid },
      { type: "merge", value: { spec: { size: 2 } } },
      { ...(resourceVersion && { resourceVersion }) },
    );
  const { uid = "", resourceVersion } = widget?.metadata ?? {};
  expect(await patch(uid, resourceVersion)).toMatchObject({ spec: { size: 2 } });
  // The patch before has given the object a new version, so the same resourceVersion is outdated
  // by now and the server answers with a conflict.
  await expect(patch(uid, resourceVersion)).rejects.toMatchObject({ code: 409 });
  // No version is sent here, so it is the uid alone that doesn't fit the object called "one".
  await expect(patch("another")).rejects.toThrow();
  await expect.poll(() => widgets.get()[0]?.spec).toEqual({ size: 2 });
});

it("reads what the user may see who may not list the whole cluster", async () => {
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  const { di } = createWindowOnCluster(cluster.address);
  registerFeature(di, kubeResourceFeature);
  di.override(clusterIsGlobalWatchEnabledInjectionToken, () => observable.box(false));
  di.override(allNamespacesInjectionToken, () => computed(() => [cluster.namespace]));
  await cluster.create({ apiVersion: "v1", kind: "ServiceAccount", metadata: { name: "own" } });

  const accounts = await readOnce(
    di.inject(kubeResourcesInjectionToken)(
      getKubeResourceKind("ServiceAccount"),
      getKubernetesApiVersion("v1"),
      clusterId,
    ),
  );

  // The namespace may hold further accounts, such as the "default" one that Kubernetes makes, so
  // the test asks only for its own.
  expect(accounts.map(({ metadata }) => metadata.name)).toContain("own");
  // One account from elsewhere would add a second name to the set and fail the test.
  expect(new Set(accounts.map(({ metadata }) => metadata.namespace))).toEqual(
    new Set([cluster.namespace]),
  );
});
