/*
 * Checks that stores stay equal to their cluster while subscribers, selected namespaces, rights
 * and connections change. Before each test a cluster is started and a window on it made, with the
 * cluster's namespace as the one selected. A test then subscribes a store, disturbs something, and
 * compares two views: the watches and requests that the cluster has seen, and the items and errors
 * that the window shows. Loading and watching go on in the background after a subscription, so
 * most expectations poll. Substitutes for fetching, delays or limits are put in place before the
 * test subscribes.
 */
import { setTimeout } from "node:timers/promises";
import { isEqual } from "es-toolkit";
import { autorun, runInAction } from "mobx";
import { beforeEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { expectDefined, noop } from "#core/utilities/values/defined.ts";
import {
  bumpReestablishWatchesSignalInjectionToken,
  clusterAllowedNamespacesInjectionToken,
  clusterConnectionStatusInjectionToken,
  clusterKnownResourcesInjectionToken,
  clusterResourcesToShowInjectionToken,
} from "#kube/clusters/contracts.ts";
import { fetchFromClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";
import {
  configMapApiInjectionToken,
  configMapStoreInjectionToken,
} from "#kube/kinds/config-map/config-map.ts";
import { namespaceStoreInjectionToken } from "#kube/kinds/namespace/namespace.ts";
import { secretStoreInjectionToken } from "#kube/kinds/secret/secret.ts";
import { isNamespaceListSufficientToLoadFromAllNamespacesInjectionToken } from "#kube/namespaces/contracts.ts";
import { startCluster, type TestCluster } from "#test/cluster/start-cluster.ts";
import { createWindowOnCluster } from "#testing/main/window-on-cluster.ts";
import { substitute } from "#testing/overrides.ts";
import { getResourceDescriptor } from "./base-store.ts";
import {
  errorsOfStoreInjectionToken,
  eventsUpdaterCleanupInjectionToken,
  type SubscribeOptions,
  subscribeStoresInjectionToken,
  subscriptionErrorsInjectionToken,
} from "./contracts.ts";
import { NamespacedCustomResourceStore } from "./custom-resource-stores.ts";
import { createNamespaceWatches, namespaceWatchesInjectable } from "./namespace-watches.ts";

const clusterId = "some-cluster";

let cluster: TestCluster;
let window: ReturnType<typeof createWindowOnCluster>;

beforeEach(async () => {
  cluster = await startCluster();
  // Registered before the window is made, so that the cluster is stopped even if a later step
  // throws.
  onTestFinished(cluster.stop);
  window = createWindowOnCluster(cluster.address);
  runInAction(() => window.namespaces.set([cluster.namespace]));
});

/**
 * Resolves once the subscription is made, not once the items are there, so callers poll for items
 * or watches. The hook calls unsubscribe also in tests that have done so themselves, which means
 * that a second call must do no harm.
 */
const subscribe = async (options?: SubscribeOptions) => {
  const store = await window.di.inject(configMapStoreInjectionToken, { clusterId });
  const subscribeStores = await window.di.inject(subscribeStoresInjectionToken, { clusterId });
  const unsubscribe = subscribeStores([store], options);
  onTestFinished(() => void unsubscribe());

  return { store, unsubscribe };
};

/**
 * Takes a single parameter, so that names.map(getPath) can pass an index along without effect.
 */
const getPath = (namespace = cluster.namespace) => `/api/v1/namespaces/${namespace}/configmaps`;

const createConfigMap = (name: string, text = "", namespace = cluster.namespace) =>
  cluster.create({
    apiVersion: "v1",
    kind: "ConfigMap",
    metadata: { name, namespace },
    data: { text },
  });

/**
 * Puts the suffix behind the name of the test's own namespace. Vitest runs onTestFinished hooks in
 * reverse order, so this deletion is requested before the hook from beforeEach stops the cluster.
 */
const createNamespace = async (suffix: string) => {
  const name = `${cluster.namespace}-${suffix}`;
  await cluster.create({ apiVersion: "v1", kind: "Namespace", metadata: { name } });
  onTestFinished(async () => {
    await cluster.request("DELETE", `/api/v1/namespaces/${name}`);
  });

  return name;
};

/**
 * Gives the paths of the open watches without their queries, one entry per watch, so a watch
 * opened twice shows up as a repeated path. They are sorted because parallel watches open in no
 * fixed order; expected lists have to be in that order too.
 */
const getWatches = () =>
  cluster
    .getWatches()
    .map(({ path }) => path.split("?")[0])
    .sort();

it("shares one load and one watch among all who subscribe, until the last one leaves", async () => {
  const first = await subscribe();
  const second = await subscribe();
  await expect.poll(getWatches).toEqual([getPath()]);
  first.unsubscribe();
  await createConfigMap("one");

  await expect.poll(() => second.store.getByName("one", cluster.namespace)).toBeDefined();
  // The two are one list and one watch. A second load for the second subscriber, or a new watch
  // after the first has left, would raise the number; objects made through cluster.create are not
  // among these requests.
  expect(cluster.requests.filter(({ path }) => path.includes("configmaps"))).toHaveLength(2);

  second.unsubscribe();
  await expect.poll(getWatches).toEqual([]);
});

it("is emptied when the user disconnects the cluster, and when nobody needs it any more", async () => {
  const status = window.di.inject(clusterConnectionStatusInjectionToken, clusterId);
  runInAction(() => status.set("access-granted"));
  await createConfigMap("one");
  const { store, unsubscribe } = await subscribe();
  await expect.poll(() => store.items).not.toEqual([]);
  // Events are put into the buffer in the same action that disconnects, so they are still waiting
  // when the store is emptied. A store that dropped only its items would get them back from the
  // buffer in the next update.
  runInAction(() => {
    store.eventsBuffer.push(
      ...store.items.map((object) => ({ type: "MODIFIED" as const, object })),
    );
    status.set("disconnected");
  });
  store.updateFromEventsBuffer();
  expect(store.items).toEqual([]);

  // Fills the store again while it is still subscribed, so that the emptying below can come only
  // from the last subscriber leaving.
  await store.loadAll();
  expect(store.items).not.toEqual([]);
  unsubscribe();
  await expect.poll(() => store.items).toEqual([]);
});

it("is emptied when the cluster no longer serves the kind, and loads anew when it does again", async () => {
  const served = window.di.inject(clusterKnownResourcesInjectionToken, clusterId);
  const listable = window.di.inject(clusterResourcesToShowInjectionToken, clusterId);
  // The kind is entered in both sets before the subscription. Below, only the set of served kinds
  // changes, which has to be enough to empty the store and to load it again.
  runInAction(() => [served, listable].map((names) => names.add("/api/configmaps")));
  await createConfigMap("one");
  const { store } = await subscribe();
  await expect.poll(() => store.items).not.toEqual([]);

  runInAction(() => served.delete("/api/configmaps"));
  // Read without polling: the store has to be empty as soon as the action has ended.
  expect(store.items).toEqual([]);

  runInAction(() => served.add("/api/configmaps"));
  await expect.poll(() => store.items).not.toEqual([]);
});

it("keeps what is newer than the answer to a change that comes late", async () => {
  await createConfigMap("one", "first");
  const { store } = await subscribe();
  const getItem = () => store.getByName("one", cluster.namespace);
  const item = await vi.waitFor(() => expectDefined(getItem()));
  // Taken before the spy replaces it, and called with the api as its receiver, since a method that
  // is pulled off its object loses its this.
  const { patch } = store.api;
  const changeTo = (text: string) =>
    patch.call(store.api, getResourceDescriptor(item), { data: { text } }, "merge");

  // Holds back the answer to "second" until "third" has been written and has reached the store
  // through the watch. The store then gets an answer that is older than its item; if it took that
  // over unchecked, the text would fall back from "third" to "second".
  vi.spyOn(store.api, "patch").mockImplementation(async () => {
    const answer = await changeTo("second");
    await changeTo("third");
    await expect.poll(() => getItem()?.data?.text).toBe("third");

    return answer;
  });

  await store.patch(item, {}, "merge");
  expect(getItem()?.data?.text).toBe("third");
});

it("tells how many items it could not remove, and why, but not of those that went by themselves", async () => {
  const { store } = await subscribe();
  const names = ["one", "two", "gone"];
  const getItems = () => store.items.filter((item) => names.includes(item.getName()));

  for (const name of names) {
    await createConfigMap(name);
  }

  await expect.poll(() => getItems().length).toBe(3);
  // The items are captured while all three exist. "gone" is then deleted behind the store's back,
  // so removing it later meets an object that the server no longer has.
  const items = getItems();
  await cluster.request("DELETE", `${getPath()}/gone`);
  const remove = store.api.delete;
  // "gone" goes through the real delete and finds nothing there, while the other two are refused.
  // That makes three attempts and two items left, hence "2 of 3"; the missing one counts as
  // removed.
  vi.spyOn(store.api, "delete").mockImplementation((desc) =>
    desc.name === "gone" ? remove.call(store.api, desc) : Promise.reject(new Error("locked")),
  );

  await expect(store.removeItems(items)).rejects.toThrow("2 of 3 are still there:\nlocked");
  // Must resolve: an item that is already away is no failure, even when it is the only one.
  await store.removeItems(items.filter((item) => item.getName() === "gone"));
});

it("lets extensions make stores of their own, until the application closes", async () => {
  const { di } = window;
  const eventsCleanup = di.inject(eventsUpdaterCleanupInjectionToken);
  const api = di.inject(configMapApiInjectionToken, clusterId);
  const logs = { logDebug: noop, logInfo: noop, logWarning: noop, logError: noop };
  // Built by hand from its dependencies instead of being injected, and it gets the same
  // eventsCleanup that the test calls later. That call therefore has to reach stores that the
  // container did not make.
  const store = new NamespacedCustomResourceStore(
    {
      clusterId,
      ...logs,
      eventsCleanup,
      selectedNamespaces: window.namespaces,
      isLoadingAll: () => false,
    },
    api,
    { watchEventsUpdaterDelay: 200 },
  );
  // This store is subscribed directly, so its watch ends through the abort signal and not through
  // an unsubscribe function.
  const watching = new AbortController();
  onTestFinished(() => watching.abort());
  await store.loadAll();
  store.subscribe({ abortController: watching });

  // Each comes alone, right after the one before has been shown.
  for (const name of ["one", "two", "three"]) {
    await createConfigMap(name);
    await expect.poll(() => store.getByName(name, cluster.namespace)).toBeDefined();
  }

  eventsCleanup();
  await createConfigMap("four");
  // After the cleanup the watch still delivers: the event for "four" lands in the buffer. What has
  // stopped is the step from the buffer to the items. The wait of 300 ms exceeds the updater's
  // delay of 200 ms, so an updater still running would have shown the item by then.
  await expect.poll(() => store.eventsBuffer).not.toEqual([]);
  await setTimeout(300);
  expect(store.getByName("four", cluster.namespace)).toBeUndefined();
});

it("watches the namespaces that are wanted now, however fast they change", async () => {
  const { store } = await subscribe();
  const names = await Promise.all(["1", "2", "3"].map(createNamespace));

  // Each selection is replaced after about a millisecond, so that work begun for one can still be
  // under way when the next arrives. A watch opened late for an abandoned selection would appear
  // as an extra path below.
  for (const name of names) {
    runInAction(() => window.namespaces.set([name]));
    await setTimeout(1);
  }

  runInAction(() => window.namespaces.set(names));
  await expect.poll(getWatches).toEqual(names.map(getPath));
  await createConfigMap("one", "", names[1]);
  await expect.poll(() => store.getByName("one", names[1] as string)).toBeDefined();

  // One watch on the whole cluster has to replace the three single ones, not join them.
  runInAction(() => window.isWholeCluster.set(true));
  await expect.poll(getWatches).toEqual(["/api/v1/configmaps"]);
});

it("watches the whole cluster after it has listed it, also when a namespace comes meanwhile", async () => {
  const { di, namespaces } = window;
  // Compares with the selection at the moment of the call, so the same given list can be
  // sufficient at first and insufficient later.
  substitute(
    di,
    isNamespaceListSufficientToLoadFromAllNamespacesInjectionToken,
    (given) => given.length === namespaces.get().length,
  );
  // The selection grows from one namespace to two while the list is under way. At the start 1
  // equals 1, so the whole cluster is listed; asked again with the old list, 1 against 2 would say
  // no. The watch must follow what was listed, or the list and the watch would cover different
  // ranges.
  substitute(di, fetchFromClusterInjectionToken, (path, init) => {
    runInAction(() => namespaces.set([cluster.namespace, "new"]));

    return fetch(cluster.address + path, init);
  });
  await subscribe();

  await expect.poll(getWatches).toEqual(["/api/v1/configmaps"]);
});

it("watches only so many single namespaces, those of lists in view first, and says so", async () => {
  substitute(window.di, namespaceWatchesInjectable, createNamespaceWatches(10));
  // A delay that never ends, so that whatever waits for one stays where it is during this test.
  substitute(window.di, delayInjectionToken, () => new Promise(noop));
  // The namespaces are names alone and are not created: Kubernetes answers a list or a watch in a
  // namespace that does not exist as in an empty one.
  const setNamespaces = (count: number) =>
    runInAction(() =>
      window.namespaces.set(
        Array.from({ length: count }, (_, index) => `${cluster.namespace}-${index}`),
      ),
    );
  setNamespaces(8);
  const errors = window.di.inject(subscriptionErrorsInjectionToken, clusterId);
  const { unsubscribe } = await subscribe();
  await expect.poll(getWatches).toHaveLength(8);
  unsubscribe();

  // With 8 watches for config maps and 8 for secrets, 16 would be wanted where 10 are allowed. The
  // secrets have to get all of theirs, so watches of the list that was left must give way, and no
  // error may be shown since 8 fit.
  const store = await window.di.inject(secretStoreInjectionToken, { clusterId });
  const subscribeStores = await window.di.inject(subscribeStoresInjectionToken, { clusterId });
  const stop = subscribeStores([store]);
  onTestFinished(() => void stop());
  const areSecrets = () => getWatches().map((path) => path?.endsWith("/secrets"));
  await expect.poll(areSecrets).toEqual(Array(8).fill(true));
  expect(errors.get()).toEqual([]);

  // Of 15 namespaces 10 are watched, and the message names the remaining 15 - 10 = 5.
  setNamespaces(15);
  await expect.poll(areSecrets).toEqual(Array(10).fill(true));
  expect(errors.get()).toEqual(["5 namespaces are not kept current. Select those that you need."]);
});

it("asks for the whole cluster once, then for the namespaces in which the user has rights", async () => {
  const other = await createNamespace("other");
  const { token } = await cluster.createUser({
    within: {
      [other]: [{ verbs: ["get", "list", "watch"], apiGroups: [""], resources: ["configmaps"] }],
    },
  });
  await createConfigMap("mine", "", other);
  const { di } = window;
  // Requests from the window carry the token of the restricted user, whose rights cover config
  // maps in the other namespace and nothing else. The headers replace those in init.
  substitute(di, fetchFromClusterInjectionToken, (path, init) =>
    fetch(cluster.address + path, { ...init, headers: { authorization: `Bearer ${token}` } }),
  );
  // Set in one action, so that reactions see the three changes together and not a whole cluster
  // without its allowed namespaces.
  runInAction(() => {
    window.isWholeCluster.set(true);
    window.namespaces.set([cluster.namespace, other]);
    di.inject(clusterAllowedNamespacesInjectionToken, clusterId).set([other]);
  });
  const failed = vi.fn();
  const { store } = await subscribe({ onLoadFailure: failed });

  await expect.poll(getWatches).toEqual([getPath(other)]);
  expect(store.items.map((item) => item.getName())).toContain("mine");
  // The refusal of the cluster-wide list is an expected step on the way to the single namespaces,
  // so it counts neither as a failed load nor as a reason to call onLoadFailure.
  expect([store.failedLoading, failed.mock.calls]).toEqual([false, []]);
  const asked = cluster.requests.map(({ path }) => path.split("?")[0]);
  // In order: the refused list of the whole cluster, then the list and the watch of the allowed
  // namespace. The selected namespace without rights is not asked for.
  expect(asked).toEqual(["/api/v1/configmaps", getPath(other), getPath(other)]);

  // Where nothing is known of his rights, he is told in a few lines what he may not see.
  runInAction(() => di.inject(clusterAllowedNamespacesInjectionToken, clusterId).set(undefined));
  // With undefined in place of a list of allowed namespaces, the other selected one is tried as
  // well, and its refusal has to show as exactly one message that names it.
  const getErrors = di.inject(errorsOfStoreInjectionToken, clusterId);
  await expect
    .poll(() => getErrors(store))
    .toEqual([expect.stringContaining(`in the namespace "${cluster.namespace}"`)]);
});

it("loads what it may, and goes on asking for the rest", async () => {
  const other = await createNamespace("other");
  await createConfigMap("one");
  await createConfigMap("two", "", other);
  // Makes the first request for this path fail. That "two" arrives all the same shows that the
  // list was asked for again, without a new subscription.
  cluster.answerNext(getPath(other), 503);
  const failures: unknown[] = [];

  runInAction(() => window.namespaces.set([cluster.namespace, other]));
  const { store } = await subscribe({ onLoadFailure: (error) => failures.push(error) });

  await expect.poll(() => store.getByName("two", other)).toBeDefined();
  expect(store.getByName("one", cluster.namespace)).toBeDefined();
  // The failure is reported once, although the items of the namespace that did answer are already
  // in the store.
  expect(failures).toEqual([
    expect.objectContaining({ message: "Failed to load /api/v1/configmaps" }),
  ]);
  // Sorted because the longer name comes first here: its "-" stands before the "/" that follows
  // the shorter name in the path.
  await expect.poll(getWatches).toEqual([getPath(), getPath(other)].sort());
});

it("tells of a failure until it is over, also where nothing changes afterwards, and of no other list", async () => {
  const { store } = await subscribe();
  const others = window.di.inject(namespaceStoreInjectionToken, { clusterId });
  await expect.poll(getWatches).toHaveLength(1);
  const errors = window.di.inject(subscriptionErrorsInjectionToken, clusterId);
  const getErrors = window.di.inject(errorsOfStoreInjectionToken, clusterId);
  const counts: number[] = [];
  // Records each state that an observer gets to see, so that a message which comes and goes
  // between two polls is not lost.
  onTestFinished(
    autorun(() => {
      counts.push(errors.get().length);
      expect([getErrors(store).length, getErrors(others)]).toEqual([errors.get().length, []]);
    }),
  );

  // The failing answer is arranged before the cut, as the next watch may be opened at once. No
  // config map changes afterwards, so the message has to end with the recovery itself and cannot
  // wait for an event.
  cluster.answerNext(/watch=1/, 502);
  cluster.getWatches()[0]?.cut();

  await expect.poll(() => counts).toEqual([0, 1, 0]);
});

it("watches from what it has listed last, so that nothing comes twice", async () => {
  await subscribe();
  await expect.poll(getWatches).toHaveLength(1);
  await createConfigMap("one");
  // The config map was made after the first list, so the version of the second list is higher. A
  // second watch that began from the first version would deliver the creation of "one" once more.
  window.di.inject(bumpReestablishWatchesSignalInjectionToken)();

  const getVersions = () =>
    cluster.requests
      .filter(({ path }) => path.includes("watch=1"))
      .map(({ path }) =>
        Number(new URL(path, cluster.address).searchParams.get("resourceVersion")),
      );

  await expect.poll(getVersions).toHaveLength(2);
  const [first = 0, second] = getVersions();
  expect(second).toBeGreaterThan(first);
});

it("misses no change in one namespace while it still lists another, whoever else lists the first", async () => {
  const other = await createNamespace("slow");
  runInAction(() => window.namespaces.set([cluster.namespace, other]));
  const api = window.di.inject(configMapApiInjectionToken, clusterId);
  const { chunkedList } = api;

  // While the other namespace is being listed, this waits until the first one has been, creates
  // "new" there, and lists the first again on somebody else's behalf. That last list is newer than
  // "new". A watch that started from its version would get no event for "new", and the store,
  // whose own list was earlier, would never learn of it.
  vi.spyOn(api, "chunkedList").mockImplementation(async (parameters = {}, ...more) => {
    if (parameters.namespace === other) {
      await expect.poll(() => api.getResourceVersion(cluster.namespace)).toBeDefined();
      await createConfigMap("new");
      await api.list({ namespace: cluster.namespace });
    }

    return chunkedList.call(api, parameters, ...more);
  });

  const { store } = await subscribe();
  await expect.poll(() => store.getByName("new", cluster.namespace)).toBeDefined();
});

/** Lets the lists of a path arrive only once that is called. */
const holdLists = (listPath: string) => {
  // Once resolved, the promise stays so: lists that come after the release pass through without
  // waiting.
  const { promise, resolve } = Promise.withResolvers<void>();
  const isHeld = vi.fn();
  const { address } = cluster;

  substitute(window.di, fetchFromClusterInjectionToken, async (path, init) => {
    // The server is asked before the wait, not after it. The held answer therefore describes the
    // state at the start of the list and is out of date for whatever happens until the release.
    const answer = await fetch(address + path, init);

    // Matches requests whose query begins with the limit, so watches and requests for single
    // objects are not held back.
    if (path.startsWith(`${listPath}?limit`)) {
      isHeld();
      await promise;
    }

    return answer;
  });

  return { release: resolve, isHeld };
};

it("tells that the items of one more namespace are on their way", async () => {
  const other = await createNamespace("late");
  await createConfigMap("one", "", other);
  const { release, isHeld } = holdLists(getPath(other));
  const { store } = await subscribe();
  await expect.poll(() => store.isComplete).toBe(true);

  runInAction(() => window.namespaces.set([other]));
  // Waits until the list has really been asked for and is held; before that, the check below could
  // meet the state of the former selection.
  await expect.poll(() => isHeld.mock.calls).toHaveLength(1);
  // Loaded stays true from the first namespace, while complete has to turn false because the new
  // selection is not all there yet.
  expect(store).toMatchObject({ isLoaded: true, isComplete: false });
  release();
  await expect.poll(() => store.isComplete).toBe(true);
  expect(store.getByName("one", other)).toBeDefined();
});

it("has all of a namespace also while the rest of its cluster is on its way for others", async () => {
  const wholeCluster = holdLists("/api/v1/configmaps");
  await createConfigMap("one");
  const { store } = await subscribe();
  await expect.poll(() => store.isComplete).toBe(true);

  runInAction(() => window.isWholeCluster.set(true));
  await expect.poll(() => wholeCluster.isHeld.mock.calls).toHaveLength(1);
  // The namespace loaded earlier stays complete while the list of the whole cluster is held. For
  // "other", nothing has been listed yet, so it becomes complete only with that list, even though
  // no such namespace exists.
  const isComplete = (...others: string[]) => store.isCompleteIn([cluster.namespace, ...others]);
  expect([isComplete(), isComplete("other")]).toEqual([true, false]);
  wholeCluster.release();
  await expect.poll(() => isComplete("other")).toBe(true);
});

it("forgets how many items are missing in namespaces that nobody looks at any more", async () => {
  const other = await createNamespace("large");
  await createConfigMap("one", "", other);
  await createConfigMap("two", "", other);
  runInAction(() => window.namespaces.set([other]));
  const store = await window.di.inject(configMapStoreInjectionToken, { clusterId });
  // The limits are set on the shared store and its api before the subscription starts the first
  // list. With one item allowed and at least two config maps present, some remain unlisted.
  Object.assign(store.query, { limit: 1 });
  Object.assign(store.api, { pageSize: 1 });
  await subscribe();
  await expect.poll(() => store.unlistedCount).toBeGreaterThan(0);

  // Without a limit the next namespace has nothing missing of its own, so a count above 0 would be
  // left over from the former one.
  Object.assign(store.query, { limit: undefined });
  runInAction(() => window.namespaces.set([cluster.namespace]));
  await expect.poll(() => store.unlistedCount).toBe(0);
});

it("keeps what the user does while a list is on its way, which tells of what was before", async () => {
  await createConfigMap("changed", "old");
  await createConfigMap("removed");
  // The held list will say that "changed" is "old", that "removed" exists, and nothing of "made":
  // the opposite of what the user does below before it arrives.
  const { release, isHeld } = holdLists(getPath());
  const { store } = await subscribe();
  await expect.poll(() => isHeld.mock.calls).toHaveLength(1);
  // Kubernetes puts kube-root-ca.crt into each namespace by itself, at a moment the test does not
  // control, so it is left out.
  const getTexts = () =>
    Object.fromEntries(
      store.items
        .filter((item) => item.getName() !== "kube-root-ca.crt")
        .map((item) => [item.getName(), item.data?.text]),
    );
  const shown: unknown[] = [];
  onTestFinished(autorun(() => shown.push(getTexts())));

  const load = (name: string) => store.load({ name, namespace: cluster.namespace });
  await store.patch(await load("changed"), { data: { text: "new" } }, "merge");
  await store.remove(await load("removed"));
  await store.create({ name: "made", namespace: cluster.namespace }, { data: { text: "new" } });
  const afterwards = { changed: "new", made: "new" };
  expect(getTexts()).toEqual(afterwards);
  // Forgets the states recorded while the three changes were being made one by one; from here each
  // recorded state has to be the final one.
  shown.length = 0;
  release();

  await expect.poll(getWatches).toHaveLength(1);
  expect(store.isLoaded).toBe(true);
  // Leaves time for events about the changes to arrive after the list and to be applied. If they
  // were replayed over newer items, or if the old list were shown even briefly, the autorun would
  // have recorded a differing state.
  await setTimeout(1_500);
  expect(shown.filter((texts) => !isEqual(texts, afterwards))).toEqual([]);
});

it("has all of a list that takes longer than its tokens live and the server remembers changes", async () => {
  // Lists are ordered by name, so with two items to a page the first page ends with "b-removed",
  // and "x-late" is left for the rest.
  for (const name of ["a-changed", "b-removed", "x-late"]) {
    await createConfigMap(name, "old");
  }

  const { address } = cluster;
  let firstVersion: string | undefined;
  let hasForgotten = false;

  // Refuses the token of the second page with 410 and offers another, "rest", with which the list
  // can go on from the same place in the present state. Before that it changes names which the
  // first page has already passed. Since "a-made" sorts before "b-removed", the rest will not
  // contain it; the wait shows that it must reach the store through a watch while the list is
  // still incomplete.
  const answerExpired = async () => {
    await cluster.request("DELETE", `${getPath()}/b-removed`);
    await cluster.request("DELETE", `${getPath()}/a-changed`);
    await createConfigMap("a-changed", "new");
    await createConfigMap("a-made", "new");
    await expect.poll(() => store.getByName("a-made", cluster.namespace)).toBeDefined();

    return Response.json(
      { kind: "Status", apiVersion: "v1", code: 410, metadata: { continue: "rest" } },
      { status: 410 },
    );
  };

  // Answers from the present state with names after "b-removed" only, as a continued list would.
  // From now on the version of the first page counts as forgotten.
  const answerRest = async () => {
    hasForgotten = true;
    const list = await (await fetch(`${address}${getPath()}`)).json();
    const isLate = ({ metadata }: { metadata: { name: string } }) => metadata.name > "b-removed";

    return Response.json({ ...list, items: list.items.filter(isLate) });
  };

  substitute(window.di, fetchFromClusterInjectionToken, async (path, init) => {
    const query = new URL(path, address).searchParams;

    if (query.has("continue")) {
      return query.get("continue") === "rest" ? answerRest() : answerExpired();
    }

    // A watch that starts from the first page's version gets 410 once the rest has been asked for.
    // Changes before that moment must have been received already, or be lost.
    if (hasForgotten && query.get("resourceVersion") === firstVersion) {
      return new Response("", { status: 410 });
    }

    const answer = await fetch(address + path, init);

    // Keeps the version of the first page alone. The body is read from a clone, because the caller
    // still has to read the answer itself.
    if (query.has("limit")) {
      firstVersion ??= (await answer.clone().json()).metadata.resourceVersion;
    }

    return answer;
  });
  // The substitute above uses this constant too, which works because it runs only after the
  // subscription below, when the constant is set.
  const store = await window.di.inject(configMapStoreInjectionToken, { clusterId });
  Object.assign(store.api, { pageSize: 2 });
  await subscribe();

  await expect.poll(() => store.isComplete).toBe(true);
  await expect.poll(getWatches).toHaveLength(1);
  // Made after the list has ended, so its arrival shows that the watch which remained is alive.
  await createConfigMap("z-last", "new");
  const getTexts = () =>
    store.items
      .filter((item) => item.getName() !== "kube-root-ca.crt")
      .map((item) => `${item.getName()} ${item.data?.text}`)
      .sort();
  await expect.poll(getTexts).toEqual(["a-changed new", "a-made new", "x-late old", "z-last new"]);
  // One page with the limit reached the cluster, so the list was not started afresh after the 410.
  // Requests with a token are answered by the substitute and do not appear here.
  expect(cluster.requests.filter(({ path }) => path.includes("limit=2"))).toHaveLength(1);
});

it("watches what belongs to the cluster once, also after a list that has failed", async () => {
  const store = window.di.inject(namespaceStoreInjectionToken, { clusterId });
  const subscribeStores = await window.di.inject(subscribeStoresInjectionToken, { clusterId });
  const unsubscribe = subscribeStores([store]);
  onTestFinished(() => void unsubscribe());
  await expect.poll(getWatches).toHaveLength(1);

  cluster.answerNext("/api/v1/namespaces", 503);
  window.di.inject(bumpReestablishWatchesSignalInjectionToken)();
  const getLists = () => cluster.requests.filter(({ path }) => path.includes("limit="));
  // The three are the first list, the one answered with 503, and its repetition.
  await expect.poll(getLists).toHaveLength(3);
  // Gives a surplus watch time to open: a watch for the failed attempt beside one for the repeated
  // list would make two entries.
  await setTimeout(200);

  expect(getWatches()).toEqual(["/api/v1/namespaces"]);
});

it("tells that objects may be old from the loss of their cluster until they are loaded anew", async () => {
  await subscribe();
  await expect.poll(getWatches).toHaveLength(1);
  const errors = window.di.inject(subscriptionErrorsInjectionToken, clusterId);

  runInAction(() => window.isReady.set(false));
  expect(errors.get()).toEqual(["The cluster is not connected"]);
  runInAction(() => window.isReady.set(true));
  // Being connected again is not enough: the objects are still those from before the loss, so the
  // message stays until the new load is done.
  expect(errors.get()).toHaveLength(1);
  await expect.poll(() => errors.get()).toEqual([]);
});

it("tells of the loss of their cluster also while more objects are on their way", async () => {
  await createConfigMap("one");
  const { isHeld } = holdLists(getPath());
  const { store } = await subscribe();
  await expect.poll(() => isHeld.mock.calls).toHaveLength(1);
  // Puts one object into the store although its list is still held, so there is something shown
  // that may become old.
  await store.load({ name: "one", namespace: cluster.namespace });

  runInAction(() => window.isReady.set(false));
  const errors = window.di.inject(subscriptionErrorsInjectionToken, clusterId);
  expect(errors.get()).toEqual(["The cluster is not connected"]);
});

it("follows a kind again seconds after that was missing, and asks rarely for one that has gone", async () => {
  const pauses: number[] = [];
  // Notes how long each pause was meant to be and waits about a millisecond instead, so that long
  // pauses can be checked quickly.
  substitute(window.di, delayInjectionToken, async (milliseconds) => {
    pauses.push(milliseconds);
    await setTimeout(1);
  });
  await subscribe();
  await expect.poll(getWatches).toHaveLength(1);

  // The cut leads to a watch that gets 404, a pause, a list that gets 404, a second pause, and
  // then a list that succeeds. Hence two pauses, both short.
  cluster.answerNext(/watch=1/, 404);
  cluster.answerNext(/limit=500/, 404);
  cluster.getWatches()[0]?.cut();
  await expect.poll(() => pauses.length).toBe(2);
  await expect.poll(getWatches).toHaveLength(1);
  expect(Math.max(...pauses)).toBeLessThan(5_000);

  // Thirty more refusals bring the count from 2 to 32 pauses. By the last of them the kind counts
  // as gone, and the pause has grown beyond a minute.
  for (let times = 0; times < 30; times += 1) {
    cluster.answerNext(/limit=/, 404);
  }

  window.di.inject(bumpReestablishWatchesSignalInjectionToken)();
  await expect.poll(() => pauses.length).toBe(32);
  expect(pauses.at(-1)).toBeGreaterThan(60_000);
});

it("tries a refused login once more soon, and then rarely", async () => {
  const pauses: number[] = [];
  substitute(window.di, delayInjectionToken, async (milliseconds) => {
    pauses.push(milliseconds);
    await setTimeout(1);
  });
  await subscribe();
  await expect.poll(getWatches).toHaveLength(1);

  // Two refusals in a row, first of the watch and then of the list. The first may be momentary and
  // is followed by a pause below 30 seconds; after the second the next attempt waits for more than
  // a minute.
  cluster.answerNext(/watch=1/, 401);
  cluster.answerNext(/limit=500/, 401);
  cluster.getWatches()[0]?.cut();
  await expect.poll(() => pauses.length).toBe(2);
  expect(pauses[0]).toBeLessThan(30_000);
  expect(pauses[1]).toBeGreaterThan(60_000);
});

it("is current soon after a server that has failed for long works again", async () => {
  const pauses: number[] = [];
  substitute(window.di, delayInjectionToken, async (milliseconds) => {
    pauses.push(milliseconds);
    await setTimeout(1);
  });
  await subscribe();
  await expect.poll(getWatches).toHaveLength(1);
  let now = Date.now();
  // Each reading of the clock moves it on by 20 seconds, so the failures seem to stretch over
  // minutes while the test takes little time.
  vi.spyOn(Date, "now").mockImplementation(() => {
    now += 20_000;

    return now;
  });
  onTestFinished(() => void vi.restoreAllMocks());

  cluster.answerNext(/watch=1/, 500);

  // Together with the watch that fails, these make 13 failures in a row. Unlike a missing kind or
  // a refused login, a failing server may not push the pause above 30 seconds.
  for (let times = 0; times < 12; times += 1) {
    cluster.answerNext(/limit=500/, 500);
  }

  cluster.getWatches()[0]?.cut();
  await expect.poll(() => pauses.length, { timeout: 6_000 }).toBeGreaterThan(10);
  await expect.poll(getWatches).toHaveLength(1);
  expect(Math.max(...pauses)).toBeLessThanOrEqual(30_000);
});

it("follows a kind that has long been gone as soon as the cluster is known to serve it again", async () => {
  // Shortens pauses of up to a minute and really waits out longer ones. As soon as the store has
  // come to ask rarely, it makes no further attempt by itself within the test.
  substitute(window.di, delayInjectionToken, (milliseconds) =>
    setTimeout(milliseconds > 60_000 ? milliseconds : 1),
  );
  const served = window.di.inject(clusterKnownResourcesInjectionToken, clusterId);
  const visible = window.di.inject(clusterResourcesToShowInjectionToken, clusterId);

  for (let times = 0; times < 21; times += 1) {
    cluster.answerNext(/limit=/, 404);
  }

  await subscribe();
  await expect.poll(() => cluster.requests.length).toBe(21);
  // The 21 prepared refusals are used up, so another list would succeed and open a watch. That
  // none is open after 50 ms shows that the store is in its long pause, and that the change of the
  // known kinds below is what ends it.
  await setTimeout(50);
  expect(getWatches()).toEqual([]);

  runInAction(() => [served, visible].map((names) => names.add("/api/configmaps")));
  await expect.poll(getWatches).toHaveLength(1);
});

describe("when something goes wrong, ends equal to the cluster", () => {
  // Builds an error that arrives as an event within an open watch, in contrast to answerNext,
  // which refuses a request outright.
  const getStatus = (code: number) =>
    JSON.stringify({ type: "ERROR", object: { kind: "Status", apiVersion: "v1", code } });

  // Each case is a function because the cluster and its watches exist only once beforeEach has
  // run; the table itself is read earlier.
  it.each<[string, () => unknown]>([
    ["a connection that is cut", () => cluster.getWatches()[0]?.cut()],
    [
      "one that is cut within a character",
      () => {
        // In UTF-8 "ü" takes two bytes, and dropping the last one leaves half a character at the
        // end of the stream.
        cluster.getWatches()[0]?.write(Buffer.from('{"type":"ADDED","object":"ü').subarray(0, -1));
        cluster.getWatches()[0]?.cut();
      },
    ],
    ["a broken line", () => cluster.getWatches()[0]?.write("{\nnull\n")],
    ["silence", () => cluster.getWatches()[0]?.silence()],
    ["a version that is too old", () => cluster.getWatches()[0]?.write(`${getStatus(410)}\n`)],
    [
      "a version that is refused at once",
      () => {
        // Arranged before the cut, so that the very next watch meets the refusal.
        cluster.answerNext(/watch=1/, 410);
        cluster.getWatches()[0]?.cut();
      },
    ],
    [
      "a login that is refused for a moment",
      () => cluster.getWatches()[0]?.write(`${getStatus(401)}\n`),
    ],
    [
      "a kind that is not there for a moment",
      () => {
        cluster.answerNext(/watch=1/, 404);
        cluster.getWatches()[0]?.cut();
      },
    ],
    [
      "a login that has expired",
      async () => {
        cluster.getWatches()[0]?.write(`${getStatus(401)}\n`);
        runInAction(() => window.isReady.set(false));
        // Waits for the watches to be closed before the cluster is ready again; otherwise the two
        // changes could pass as if nothing had happened.
        await expect.poll(getWatches).toEqual([]);
        runInAction(() => window.isReady.set(true));
      },
    ],
    [
      "a database that is set back",
      async () => {
        const [watch] = cluster.getWatches();
        const metadata = {
          name: "lost",
          namespace: cluster.namespace,
          uid: "lost",
          resourceVersion: "999999999",
        };
        // Silenced first, so that what follows on this watch is the written line. It announces an
        // object that the cluster does not have, with a version far above the real ones. Going on
        // from 999999999 would miss the real changes, and "lost" has to vanish from the store
        // again.
        watch?.silence();
        watch?.write(`${JSON.stringify({ type: "ADDED", object: { metadata } })}\n`);
        // Lets the line arrive before the connection is cut.
        await setTimeout(50);
        watch?.cut();
      },
    ],
    [
      "a server that starts anew",
      async () => {
        cluster.goDown();
        await expect.poll(getWatches).toEqual([]);
        await setTimeout(200);
        cluster.comeBack();
      },
    ],
  ])("%s", async (_, fail) => {
    await createConfigMap("staying");
    await createConfigMap("changing", "before");
    await createConfigMap("going");
    const { store } = await subscribe();
    // The failures act on the first open watch, and without one the optional chaining would turn
    // them into nothing.
    await expect.poll(getWatches).toHaveLength(1);

    // Not awaited yet, so that the creation, the deletion and the change below can fall into the
    // time of the failure. The store can then not rely on having seen their events.
    const failed = fail();
    await createConfigMap("new");
    await cluster.request("DELETE", `${getPath()}/going`);
    await cluster.request(
      "PATCH",
      `${getPath()}/changing`,
      { data: { text: "after" } },
      "application/merge-patch+json",
    );
    await failed;

    const getTexts = () =>
      store.items
        .map((item) => [item.getName(), item.data?.text])
        .filter(([name]) => name !== "kube-root-ca.crt")
        .sort();

    // Covers the four fates of an object: "going" is absent, "new" has come, "changing" has its
    // later text, and "staying" is untouched.
    await expect.poll(getTexts).toEqual([
      ["changing", "after"],
      ["new", ""],
      ["staying", ""],
    ]);
  });
});
