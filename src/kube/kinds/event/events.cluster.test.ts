/*
 * Checks the event store against a test cluster that is started afresh for each test. One test is
 * about volume: warnings are kept in full while other events are cut off at a number, and the rest
 * is only counted. The other is about timing, with events deleted and created while the store is
 * still loading. Both create their events first and only then open a store and subscribe, as the
 * first listing is what they look at.
 */
import { chunk, range } from "es-toolkit";
import { runInAction } from "mobx";
import { beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { subscribeStoresInjectionToken } from "#kube/stores/contracts.ts";
import { startCluster, type TestCluster } from "#test/cluster/start-cluster.ts";
import { createWindowOnCluster } from "#testing/main/window-on-cluster.ts";
import { eventStoreInjectionToken } from "./event.ts";

let cluster: TestCluster;

beforeEach(async () => {
  cluster = await startCluster();
  onTestFinished(cluster.stop);
});

const create = (name: string, type = "Normal") =>
  cluster.create({
    apiVersion: "v1",
    kind: "Event",
    metadata: { name },
    involvedObject: { kind: "Pod", name: "web", namespace: cluster.namespace },
    type,
  });

const openStore = async () => {
  const { di, namespaces } = createWindowOnCluster(cluster.address);
  // The window looks only at the namespace of the test, so events from elsewhere in the cluster
  // don't disturb the counts.
  runInAction(() => namespaces.set([cluster.namespace]));
  const tab = { clusterId: "some-cluster" };
  const store = await di.inject(eventStoreInjectionToken, tab);
  const subscribeStores = await di.inject(subscribeStoresInjectionToken, tab);

  return {
    store,
    subscribe: () => {
      const unsubscribe = subscribeStores([store]);
      onTestFinished(() => void unsubscribe());
    },
  };
};

it("knows all warnings, however many other events a cluster has, and how many it leaves out", async () => {
  for (const numbers of chunk(range(1_200), 100)) {
    await Promise.all(numbers.map((number) => create(`event-${number}`)));
  }

  // Sorts behind every "event-…" name, so a listing that stops after the first thousand names
  // would not reach it.
  await create("the-last-by-name", "Warning");
  const { store, subscribe } = await openStore();
  subscribe();
  await expect.poll(() => store.isLoaded).toBe(true);

  // Of 1,201 events, the store holds 1,000 normal ones and the warning, which leaves 200 unlisted.
  expect(store.items.filter((event) => event.isWarning())).toHaveLength(1);
  expect(store.items).toHaveLength(1_001);
  expect(store.unlistedCount).toBe(200);

  // It comes behind the others by its name, too.
  await cluster.request(
    "PATCH",
    `/api/v1/namespaces/${cluster.namespace}/events/event-999`,
    { count: 2 },
    "application/merge-patch+json",
  );
  // The change brings in an event that was left out, so one more is held and one fewer is
  // unlisted.
  await expect.poll(() => store.items.length, { timeout: 10_000 }).toBe(1_002);
  expect(store.unlistedCount).toBe(199);
});

it("misses no change of other events while the warnings are listed", async () => {
  await create("going");
  const { store, subscribe } = await openStore();
  const { chunkedList } = store.api;

  // Deletes one event and creates another right before the warnings are requested, then goes on to
  // the real method. That was read from the API before the spy replaced it, and needs `call` to
  // get its `this` back.
  vi.spyOn(store.api, "chunkedList").mockImplementation(async (parameters, query, onPage) => {
    if (query?.fieldSelector === "type=Warning") {
      await cluster.request("DELETE", `/api/v1/namespaces/${cluster.namespace}/events/going`);
      await create("new");
    }

    return chunkedList.call(store.api, parameters, query, onPage);
  });

  subscribe();
  await expect.poll(() => store.items.map((event) => event.getName())).toEqual(["new"]);
});
