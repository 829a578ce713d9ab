/*
 * Runs against a started cluster and checks that the list of custom resource APIs follows the
 * definitions there. It defines one kind, sees its API appear, deletes the definition, and then
 * checks that the very same API object is still listed.
 */
import { observe } from "mobx";
import { expect, it, onTestFinished } from "vitest";
import { startCluster } from "#test/cluster/start-cluster.ts";
import { createWindowOnCluster } from "#testing/main/window-on-cluster.ts";
import { customResourceDefinitionApisInjectionToken } from "./custom-resource-apis.ts";

it("has an API for custom resources as soon as they are defined, and keeps it", async () => {
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  // Definitions belong to the whole cluster, so the namespace in the group's name tells these from
  // others.
  const group = `${cluster.namespace}.example.com`;
  const name = `ships.${group}`;
  const schema = { openAPIV3Schema: { type: "object" } };
  const { di } = createWindowOnCluster(cluster.address);
  const apis = await di.inject(customResourceDefinitionApisInjectionToken, {
    clusterId: "some-cluster",
  });
  // The definitions are loaded while the list is observed, so an observer that does nothing is
  // enough to keep it current.
  onTestFinished(observe(apis, () => {}));
  const find = () => apis.get().filter((api) => api.apiGroup === group);
  expect(find()).toEqual([]);

  await cluster.create({
    apiVersion: "apiextensions.k8s.io/v1",
    kind: "CustomResourceDefinition",
    metadata: { name },
    spec: {
      group,
      names: { plural: "ships", singular: "ship", kind: "Ship" },
      scope: "Namespaced",
      versions: [{ name: "v1", served: true, storage: true, schema }],
    },
  });
  await expect.poll(find).toMatchObject([{ kind: "Ship", isNamespaced: true }]);
  const [api] = find();

  await cluster.request(
    "DELETE",
    `/apis/apiextensions.k8s.io/v1/customresourcedefinitions/${name}`,
  );
  // A later definition tells when the removal has arrived.
  await cluster.create({
    apiVersion: "apiextensions.k8s.io/v1",
    kind: "CustomResourceDefinition",
    metadata: { name: `boats.${group}` },
    spec: {
      group,
      names: { plural: "boats", singular: "boat", kind: "Boat" },
      scope: "Cluster",
      versions: [{ name: "v1", served: true, storage: true, schema }],
    },
  });
  // Two means that "boats" has arrived and "ships" has stayed, though its definition is gone.
  await expect.poll(() => find().length).toBe(2);
  // Compares by identity: an equal API made anew would fail here.
  expect(find()[0]).toBe(api);
});
