/*
 * Checks how the choice of namespaces in tabs decides what is shown and what is loaded, in a
 * window container connected to a main one. The namespace store and the subscribing to stores are
 * substituted: both work on the observable `listed`, which the tests change to play the cluster.
 * `connect` plays the granting of access, for which the selections wait. The first test is one
 * long story whose steps build on each other, so their order matters. The second asks when one
 * request may serve the whole cluster.
 */
import { autorun, observable, runInAction } from "mobx";
import { beforeEach, expect, it } from "vitest";
import type { Container } from "#core/container/di.ts";
import {
  clusterAllowedNamespacesInjectionToken,
  clusterConnectionStatusInjectionToken,
  clusterIsGlobalWatchEnabledInjectionToken,
  clusterKnownResourcesInjectionToken,
} from "#kube/clusters/contracts.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { clusterAccessibleNamespacesPreferencesInjectionToken } from "#kube/clusters/preferences/contracts.ts";
import { namespaceStoreInjectionToken } from "#kube/kinds/namespace/namespace.ts";
import { subscribeStoresInjectionToken } from "#kube/stores/contracts.ts";
import { connectClusterProcesses } from "#testing/main/cluster-processes.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { substitute } from "#testing/overrides.ts";
import {
  allNamespacesSelectedValue,
  areAllNamespacesToFetchInjectionToken,
  forgetNamespacesOfClosedTabInjectionToken,
  isNamespaceListSufficientToLoadFromAllNamespacesInjectionToken,
  namespacesToFetchInjectionToken,
  selectedNamespacesForFilteringInjectionToken,
  selectNamespacesForTabInjectionToken,
} from "./contracts.ts";
import { selectingNamespacesFeature } from "./feature.ts";

const clusterId = "some-cluster";

/** The namespaces as the cluster lists them, and for how many they are followed. */
const listed = observable({
  mayBeListed: false,
  isLoaded: false,
  names: ["shop", "bank"],
  followers: 0,
});

/**
 * One action sets the permissions together with the status, so that reactions never see a cluster
 * with access granted but without its allowed namespaces.
 */
const connect = (di: Container) =>
  runInAction(() => {
    di.inject(clusterAllowedNamespacesInjectionToken, clusterId).set(["bank"]);
    di.inject(clusterKnownResourcesInjectionToken, clusterId).add("/api/pods");
    di.inject(clusterIsGlobalWatchEnabledInjectionToken, clusterId).set(true);
    di.inject(clusterConnectionStatusInjectionToken, clusterId).set("access-granted");
  });

let window: Container;

beforeEach(async () => {
  // `listed` outlives a test while the containers are made anew, so it is put back here, with a
  // new array because the first test pushes to the old one.
  runInAction(() =>
    Object.assign(listed, { mayBeListed: false, isLoaded: false, names: ["shop", "bank"] }),
  );
  ({ window } = await connectClusterProcesses({
    folder: await createTemporaryFolder(),
    main: [clusterCommonFeature],
    window: [selectingNamespacesFeature],
    prepare: (di) => {
      substitute(di, namespaceStoreInjectionToken, {
        // Getters read `listed` at each access, so that computed values which ask the store depend
        // on its observables.
        get mayBeListed() {
          return listed.mayBeListed;
        },
        get isLoaded() {
          return listed.isLoaded;
        },
        get items() {
          return listed.names.map((name) => ({ getName: () => name }));
        },
      } as never);
      substitute(
        di,
        subscribeStoresInjectionToken,
        Promise.resolve(() => {
          // Counts up on subscribing and down on letting go, so that the number tells whether the
          // listing is being followed now.
          runInAction(() => (listed.followers += 1));

          return () => runInAction(() => (listed.followers -= 1));
        }),
      );
    },
  }));
});

const getSelected = (tabId: string) =>
  window.inject(selectedNamespacesForFilteringInjectionToken, { clusterId, tabId });

const select = async (tabId: string, ...namespaces: readonly string[]) =>
  (await window.inject(selectNamespacesForTabInjectionToken, { clusterId, tabId }))(namespaces);

it("lets each tab show namespaces of its own, and loads those of all tabs", async () => {
  // Asked for before the cluster is connected: the promise stays pending until `connect` has made
  // it ready.
  const firstTab = getSelected("first");
  connect(window);
  const first = await firstTab;
  const toFetch = await window.inject(namespacesToFetchInjectionToken, clusterId);
  const areAll = await window.inject(areAllNamespacesToFetchInjectionToken, clusterId);
  // Keeps the three values observed until `stop`, as a computed value that nobody observes holds
  // on to nothing between reads.
  const stop = autorun(() => [toFetch.get(), areAll.get(), first.get()]);
  expect(first.get()).toEqual(["bank"]);
  expect(listed.followers).toBe(0);

  runInAction(() => (listed.mayBeListed = true));
  // Polled, since the subscribing function comes by a promise and cannot run in the same tick.
  await expect.poll(() => listed.followers).toBe(1);

  runInAction(() => (listed.isLoaded = true));
  expect([first.get(), toFetch.get(), areAll.get()]).toEqual([
    ["bank", "shop"],
    ["bank", "shop"],
    true,
  ]);
  // Nothing was chosen yet, so the selection still stands for all and takes in `farm` by itself.
  runInAction(() => listed.names.push("farm"));
  expect(first.get()).toEqual(["bank", "farm", "shop"]);

  await select("first", "shop");
  const second = await getSelected("second");
  // The second tab begins with the latest choice. Both tabs now want `shop`, which is fetched
  // once.
  expect([second.get(), toFetch.get(), areAll.get()]).toEqual([["shop"], ["shop"], false]);

  await select("second", "bank");
  expect([first.get(), second.get()]).toEqual([["shop"], ["bank"]]);
  expect(toFetch.get().toSorted()).toEqual(["bank", "shop"]);
  expect((await getSelected("third")).get()).toEqual(["bank"]);

  window.inject(forgetNamespacesOfClosedTabInjectionToken)("first");
  // The second and third tabs remain, both with `bank`.
  expect(toFetch.get()).toEqual(["bank"]);

  await select("second", allNamespacesSelectedValue);
  expect(areAll.get()).toBe(true);

  // Who may not list namespaces names them.
  runInAction(() =>
    window.inject(clusterAccessibleNamespacesPreferencesInjectionToken, clusterId).add("mine"),
  );
  // The selection is still `*`, but a configured name goes before the listed ones, and it is not
  // enough to ask for the whole cluster.
  expect([second.get(), areAll.get()]).toEqual([["mine"], false]);
  await expect.poll(() => listed.followers).toBe(0);
  stop();
});

it("lets the whole cluster be loaded for many of its namespaces, and few be loaded by themselves", () => {
  connect(window);
  runInAction(() => Object.assign(listed, { mayBeListed: true, isLoaded: true }));
  const names = Array.from({ length: 30 }, (_, index) => `team-${index}`);
  runInAction(() => (listed.names = names));
  const doesWhole = window.inject(
    isNamespaceListSufficientToLoadFromAllNamespacesInjectionToken,
    clusterId,
  );

  // With 30 namespaces, 1 is asked for by itself, while 29 already justify one request for the
  // whole cluster.
  expect([1, 29, 30].map((count) => doesWhole(names.slice(0, count)))).toEqual([false, true, true]);
});
