import { runInAction } from "mobx";
import { beforeEach, expect, it, onTestFinished } from "vitest";
import { podStoreInjectionToken } from "#kube/kinds/pod/pod.ts";
import { startCluster, type TestCluster } from "#test/cluster/start-cluster.ts";
import { createWindowOnCluster } from "#testing/main/window-on-cluster.ts";
import { subscribeStoresInjectionToken } from "./contracts.ts";

let cluster: TestCluster;
let window: ReturnType<typeof createWindowOnCluster>;

const pod = (name: string) => ({
  apiVersion: "v1",
  kind: "Pod",
  metadata: { name },
  spec: { containers: [{ name: "main", image: "busybox" }], schedulerName: "none" },
});

beforeEach(async () => {
  cluster = await startCluster();
  onTestFinished(cluster.stop);
  window = createWindowOnCluster(cluster.address);
  runInAction(() => window.namespaces.set([cluster.namespace]));
});

it("follows the cluster", async () => {
  const store = await window.di.inject(podStoreInjectionToken, { clusterId: "some" });
  const subscribe = await window.di.inject(subscribeStoresInjectionToken, { clusterId: "some" });
  await cluster.create(pod("one"));
  const unsubscribe = subscribe([store]);
  onTestFinished(() => void unsubscribe());

  await expect.poll(() => store.items.map((item) => item.getName())).toEqual(["one"]);
  await cluster.create(pod("two"));
  await expect.poll(() => store.items.map((item) => item.getName())).toEqual(["one", "two"]);
});
