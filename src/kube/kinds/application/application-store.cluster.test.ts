/*
 * Runs the application store against a test cluster to show that applications don't wait for their
 * pods. Requests for pods are held back until the application has appeared without any, then let
 * through. At the end the lookups by pod, workload and replica set must all lead to the same
 * application.
 */
import { runInAction } from "mobx";
import { expect, it, onTestFinished } from "vitest";
import { fetchFromClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { replicaSetStoreInjectionToken } from "#kube/kinds/replica-set/replica-set.ts";
import { subscribeStoresInjectionToken } from "#kube/stores/contracts.ts";
import { startCluster } from "#test/cluster/start-cluster.ts";
import { createWindowOnCluster } from "#testing/main/window-on-cluster.ts";
import { substitute } from "#testing/overrides.ts";
import { applicationStoreInjectionToken } from "./application-store.ts";

it("shows applications with their workloads, and their pods as they come", async () => {
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  // Name and instance are what workloads are grouped by. The same labels serve as the selector and
  // mark the pods.
  const labels = { "app.kubernetes.io/name": "shop", "app.kubernetes.io/instance": "shop" };
  await cluster.create({
    apiVersion: "apps/v1",
    kind: "Deployment",
    metadata: { name: "web", labels },
    spec: {
      replicas: 1,
      selector: { matchLabels: labels },
      template: {
        metadata: { labels },
        spec: { containers: [{ name: "web", image: "web" }] },
      },
    },
  });
  const { di, namespaces } = createWindowOnCluster(cluster.address);
  const arePodsWanted = Promise.withResolvers<void>();
  // Holds only requests that list or watch pods; the workloads load at once.
  substitute(di, fetchFromClusterInjectionToken, async (path, init) => {
    if (path.includes("/pods?")) {
      await arePodsWanted.promise;
    }

    return fetch(cluster.address + path, init);
  });
  runInAction(() => namespaces.set([cluster.namespace]));
  const tab = { clusterId: "some-cluster" };
  const store = await di.inject(applicationStoreInjectionToken, tab);
  const unsubscribe = (await di.inject(subscribeStoresInjectionToken, tab))([store]);
  onTestFinished(() => void unsubscribe());
  const countPods = () => store.items.map((application) => application.getPods().length);

  // A list of [0] means one application with no pods, made from the Deployment alone. An empty
  // list would mean no application yet.
  await expect.poll(countPods).toEqual([0]);
  arePodsWanted.resolve();
  await expect.poll(countPods).toEqual([1]);

  const [shop] = store.items;
  const [pod] = shop?.getPods() ?? [];
  const workload = shop?.getWorkload();
  const replicaSets = await di.inject(replicaSetStoreInjectionToken, tab);
  // The comparison also fixes the number of replica sets at one: with none the list would have two
  // entries, and a missing pod would leave undefined in it.
  expect([
    pod && store.getApplicationFromPod(pod),
    workload && store.getApplicationFromWorkload(workload),
    ...replicaSets.items.map(store.getApplicationFromReplicaSet),
  ]).toEqual([shop, shop, shop]);
});
