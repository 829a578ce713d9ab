/*
 * Finds the cluster of a tab, be it one in the main view, one known only by its address, or the
 * selected one. All of them go through a single lookup that puts the tab to the registered
 * functions in turn.
 */
import { computed } from "mobx";
import { make, provide } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import {
  activeTabClusterIdInjectionToken,
  activeTabClusterIdReactiveInjectionToken,
  clusterIdOfAddressedTabInjectionToken,
  clusterIdOfTabInjectionToken,
  type MainViewTab,
  windowOfItsOwnGroupId,
} from "../contracts.ts";
import { mainViewInjectable, toKeptTabInjectable } from "./main-view.ts";

export const getClusterIdOfTabInjectable = make("get-cluster-id-of-tab", (di) => {
  const askers = di.inject(computedInjectManyInjectionToken)(clusterIdOfTabInjectionToken);

  return (tab: MainViewTab) => {
    // The first answer other than `undefined` ends the search, so the order of the functions
    // decides when several know the tab.
    for (const getClusterId of askers.get()) {
      const clusterId = getClusterId(tab);

      if (clusterId !== undefined) {
        return clusterId;
      }
    }

    return undefined;
  };
});

/**
 * The lookup wants a tab with a place, which an address lacks, so group and order number are
 * filled in with fixed values.
 */
export const clusterIdOfAddressedTabInjectable = provide(
  clusterIdOfAddressedTabInjectionToken,
  (di) => (tab) =>
    di.inject(getClusterIdOfTabInjectable)({
      ...di.inject(toKeptTabInjectable)(tab),
      groupId: windowOfItsOwnGroupId,
      orderNumber: 0,
    }),
);

export const activeTabClusterIdReactiveInjectable = provide(
  activeTabClusterIdReactiveInjectionToken,
  (di) => {
    const { selectedTab } = di.inject(mainViewInjectable);
    const getClusterId = di.inject(getClusterIdOfTabInjectable);

    return computed(() => {
      const tab = selectedTab.get();

      return tab && getClusterId(tab);
    });
  },
);

export const activeTabClusterIdInjectable = provide(
  activeTabClusterIdInjectionToken,
  (di) => async () => {
    // Read before loading is done, `undefined` could just mean that no tab is there yet.
    await di.inject(mainViewInjectable).isLoaded();

    return di.inject(activeTabClusterIdReactiveInjectable).get();
  },
);
