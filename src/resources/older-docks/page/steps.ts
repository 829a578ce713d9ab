/*
 * Two migrations go through the older docks of the Kubernetes resource tabs in the main view. One
 * handles the dock tabs of a single type one by one, the other handles each dock as a whole. Both
 * take the ids of the main view tabs and the cluster of each from the same two injectables, and
 * derive the dock id from the tab id. While they await, they just gather actions. These run
 * together after the loop, so a lookup that rejects halfway leaves the gathered changes undone.
 */
import { runInAction } from "mobx";
import {
  getInjectable,
  getKeyedSingletonLifecycle,
  make,
  provide,
} from "#core/container/injectable.ts";
import {
  kubernetesResourceKindTabDataInjectionToken,
  kubernetesResourceKindTabType,
} from "#resources/tabs/contracts.ts";
import {
  closeAllTabsInjectionToken,
  closeTabInjectionToken,
  clusterScopedDockIdInjectionToken,
  tabsInjectionToken,
} from "#workspace/dock/contracts.ts";
import { visibleTabsInjectionToken } from "#workspace/main-view/contracts.ts";
import {
  type Action,
  type MigrationOfDockTabs,
  migrateDataForMainViewTabDocksInjectionToken,
  migrateDataIntoClusterSpecificDocksInjectionToken,
  toOlderDockId,
} from "../contracts.ts";

export const getClusterIdForKubeResourceMainViewTabInjectable = make(
  "get-cluster-id-for-kube-resource-main-view-tab",
  (di) =>
    async (tabId: string): Promise<string | undefined> => {
      try {
        // The await has to stay inside the try: a promise returned without it would reject past
        // the catch.
        return (await di.inject(kubernetesResourceKindTabDataInjectionToken, tabId)).clusterId;
      } catch {
        // A tab whose data can't be had counts as one without a cluster. The migrations then close
        // what its dock held, and go on with the other tabs.
        return undefined;
      }
    },
);

export const getKubeResourceMainViewTabIdsInjectable = make(
  "get-kube-resource-main-view-tab-ids",
  (di) => async (): Promise<readonly string[]> => {
    const tabs = await di.inject(visibleTabsInjectionToken);

    return tabs
      .get()
      .filter(({ type }) => type === kubernetesResourceKindTabType)
      .map(({ id }) => id);
  },
);

export const getDockTabIdsOfSpecificKindInjectable = getInjectable({
  id: "get-dock-tab-ids-of-specific-kind",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate:
    (di, dockTabType) =>
    async (dockId: string): Promise<readonly string[]> => {
      const tabs = await di.inject(tabsInjectionToken, dockId);

      return tabs
        .get()
        .filter(({ type }) => type === dockTabType)
        .map(({ id }) => id);
    },
});

/** Whoever looks sees either nothing changed or all of it. */
const runAll = (actions: readonly Action[]) =>
  runInAction(() => {
    // The order is that of the pushes, and the migrations count on it: what is removed goes before
    // what is made anew.
    for (const action of actions) {
      action();
    }
  });

export const migrateDataForMainViewTabDocksInjectable = getInjectable({
  id: "migrate-data-for-main-view-tab-docks",
  injectionToken: migrateDataForMainViewTabDocksInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, dockTabType) => {
    const getMainViewTabIds = di.inject(getKubeResourceMainViewTabIdsInjectable);
    const getClusterId = di.inject(getClusterIdForKubeResourceMainViewTabInjectable);
    const getDockTabIds = di.inject(getDockTabIdsOfSpecificKindInjectable, dockTabType);

    return <Data>({ getActions, getPreviousPersistedState }: MigrationOfDockTabs<Data>) =>
      async () => {
        const actions: Action[] = [];

        for (const mainViewTabId of await getMainViewTabIds()) {
          const dockId = toOlderDockId(mainViewTabId);
          const clusterId = await getClusterId(mainViewTabId);
          const close = await di.inject(closeTabInjectionToken, dockId);

          for (const tabId of await getDockTabIds(dockId)) {
            const { data, remove } = await getPreviousPersistedState(dockId, tabId);
            actions.push(remove);
            // Without data or without a cluster there is nothing to make anew, so the tab is
            // closed. Otherwise flat() evens out one action and several: if getActions gives [a,
            // b], the list grows by remove, a, b; if it gives a alone, by remove, a.
            actions.push(
              ...(data === undefined || clusterId === undefined
                ? [() => close(tabId)]
                : [await getActions(dockId, tabId, clusterId, data)].flat()),
            );
          }
        }

        runAll(actions);
      };
  },
});

export const migrateDataIntoClusterSpecificDocksInjectable = provide(
  migrateDataIntoClusterSpecificDocksInjectionToken,
  (di) => {
    const getMainViewTabIds = di.inject(getKubeResourceMainViewTabIdsInjectable);
    const getClusterId = di.inject(getClusterIdForKubeResourceMainViewTabInjectable);

    return ({ getMigratePersistedStates, getRemovePersistedStatesForDock }) =>
      async () => {
        const actions: Action[] = [];

        for (const mainViewTabId of await getMainViewTabIds()) {
          const clusterId = await getClusterId(mainViewTabId);
          const dockId = toOlderDockId(mainViewTabId);

          if (clusterId === undefined) {
            // What is injected here is itself the action. It is queued, not called, so the tabs
            // stay open until runAll.
            actions.push(await di.inject(closeAllTabsInjectionToken, dockId));
          } else {
            const clusterDockId = await di.inject(clusterScopedDockIdInjectionToken, clusterId);
            // The move is queued ahead of the removal, so that whatever it still reads from the
            // older dock when it runs is there.
            actions.push(await getMigratePersistedStates(dockId, clusterDockId));
            actions.push(getRemovePersistedStatesForDock(dockId));
          }
        }

        runAll(actions);
      };
  },
);
