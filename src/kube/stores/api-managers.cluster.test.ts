/*
 * Checks that one failed discovery doesn't keep a custom resource from being known. The definition
 * has to be served before the window exists, so that the failure set up later is the only
 * obstacle.
 */
import { runInAction } from "mobx";
import { expect, it, onTestFinished } from "vitest";
import { clusterKnownResourcesInjectionToken } from "#kube/clusters/contracts.ts";
import { startCluster } from "#test/cluster/start-cluster.ts";
import { createWindowOnCluster } from "#testing/main/window-on-cluster.ts";
import { apiManagerInjectionToken } from "./contracts.ts";

const clusterId = "some-cluster";

it("knows the custom resources of a cluster also after a failure of the server", async () => {
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  const group = `${cluster.namespace}.example.com`;
  const schema = { openAPIV3Schema: { type: "object" } };
  await cluster.create({
    apiVersion: "apiextensions.k8s.io/v1",
    kind: "CustomResourceDefinition",
    metadata: { name: `ships.${group}` },
    spec: {
      group,
      names: { plural: "ships", singular: "ship", kind: "Ship" },
      scope: "Namespaced",
      versions: [{ name: "v1", served: true, storage: true, schema }],
    },
  });
  const isServed = async () => (await cluster.request("GET", `/apis/${group}/v1`)).code === 200;
  await expect.poll(isServed).toBe(true);
  const { di } = createWindowOnCluster(cluster.address);
  const apiManager = await di.inject(apiManagerInjectionToken, { clusterId });

  // Set up before the resource is added, since that is what makes discovery begin. The pattern
  // fits only the list of groups, not the paths below it.
  cluster.answerNext(/^\/apis$/, 503);
  runInAction(() =>
    di.inject(clusterKnownResourcesInjectionToken, clusterId).add(`/apis/${group}/ships`),
  );

  // The API can only appear after another attempt, so the poll has to outlast the delay between
  // the two.
  await expect.poll(() => apiManager.getApi(`/apis/${group}/v1/ships`)?.kind).toBe("Ship");
});
