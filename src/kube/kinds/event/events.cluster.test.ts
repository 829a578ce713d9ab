import { chunk, range } from "es-toolkit";
import { runInAction } from "mobx";
import { expect, it, onTestFinished } from "vitest";
import { subscribeStoresInjectionToken } from "#kube/stores/contracts.ts";
import { startCluster } from "#test/cluster/start-cluster.ts";
import { createWindowOnCluster } from "#testing/main/window-on-cluster.ts";
import { eventStoreInjectionToken } from "./event.ts";

it("knows all warnings, however many other events a cluster has, and how many it leaves out", async () => {
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  const { namespace } = cluster;
  const create = (name: string, type: string) =>
    cluster.create({
      apiVersion: "v1",
      kind: "Event",
      metadata: { name, namespace },
      involvedObject: { kind: "Pod", name: "web", namespace },
      type,
    });

  for (const numbers of chunk(range(1_200), 100)) {
    await Promise.all(numbers.map((number) => create(`event-${number}`, "Normal")));
  }

  await create("the-last-by-name", "Warning");
  const { di, namespaces } = createWindowOnCluster(cluster.address);
  runInAction(() => namespaces.set([namespace]));
  const tab = { clusterId: "some-cluster" };
  const store = await di.inject(eventStoreInjectionToken, tab);
  const unsubscribe = (await di.inject(subscribeStoresInjectionToken, tab))([store]);
  onTestFinished(() => void unsubscribe());
  await expect.poll(() => store.isLoaded).toBe(true);

  expect(store.items.filter((event) => event.isWarning())).toHaveLength(1);
  expect(store.items).toHaveLength(1_001);
  expect(store.unlistedCount).toBe(201);
});
