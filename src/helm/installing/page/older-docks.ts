/*
 * Moves the tabs for installing charts from older docks into the docks of clusters. The shared
 * migration of docks gets two functions from here: one that copies the tabs with their state, and
 * one that closes the tabs left behind. Copying has two phases: first the state of both docks is
 * loaded, then a returned function writes it in one go. The whole is registered as a migration
 * under a token of this tab, and a runnable made for that token carries it out.
 */
import { runInAction } from "mobx";
import { getInjectable, make } from "#core/container/injectable.ts";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { ChartToInstall } from "#helm/charts/contracts.ts";
import {
  type MigrationOfDocks,
  migrateDataIntoClusterSpecificDocksInjectionToken,
} from "#resources/older-docks/contracts.ts";
import {
  getMigrationRunnable,
  type Migration,
} from "#storage/persisted-state/migrations/contracts.ts";
import {
  closeTabsForKindInjectionToken,
  getTabInputInjectionToken,
  pushTabInjectionToken,
  tabsInjectionToken,
} from "#workspace/dock/contracts.ts";
import { getChoicesInjectable, installChartTabType } from "./tab-data.ts";

/**
 * Several migrations may be registered, or none. A later one is added under this token with its
 * own order number.
 */
export const installChartTabMigrationInjectionToken = getInjectionToken2<() => Migration>({
  id: "install-helm-chart-tab-migration",
  cardinality: "zero-or-many",
})();

export const runMigrationsOfInstallChartTab = getMigrationRunnable(
  installChartTabMigrationInjectionToken,
);

/** Opens the tabs of a dock in another one, with the same chart and choices. */
export const getMigratePersistedStatesInjectable = make(
  "get-migrate-persisted-states",
  (di): MigrationOfDocks["getMigratePersistedStates"] =>
    async (olderDockId, clusterDockId) => {
      // Waits until the stored state has been read, so that the later step can get and set it
      // without waiting.
      const load = async (dockId: string, tabId: string) => ({
        input: await di
          .inject(getTabInputInjectionToken)<ChartToInstall>({ dockId, tabId })
          .promise(),
        choices: await di.inject(getChoicesInjectable)({ dockId, tabId }).promise(),
      });
      const push = await di.inject(pushTabInjectionToken, clusterDockId);
      const olderTabs = await di.inject(tabsInjectionToken, olderDockId);
      // Tabs of other types in the same dock are left alone. A tab keeps its id when it moves, so
      // its new state is loaded under the same id in the dock of the cluster.
      const moves = await Promise.all(
        olderTabs
          .get()
          .filter(({ type }) => type === installChartTabType)
          .map(async (tab) => ({
            tab,
            older: await load(olderDockId, tab.id),
            newer: await load(clusterDockId, tab.id),
          })),
      );

      // Nothing has been changed up to here. The caller decides when to run this function, and the
      // action lets observers see the moved tabs together rather than one by one.
      return () =>
        runInAction(() => {
          for (const { tab, older, newer } of moves) {
            // The chart and the choices are written before the tab is pushed, so the tab does not
            // turn up in its new dock without them.
            newer.input.set(older.input.get());
            newer.choices.set(older.choices.get());
            push(tab);
          }
        });
    },
);

/** What is kept for a tab goes with the tab. */
export const getRemovePersistedStatesForDockInjectable = make(
  "get-remove-persisted-states-for-dock",
  (di): MigrationOfDocks["getRemovePersistedStatesForDock"] =>
    (olderDockId) =>
    async () => {
      // The predicate accepts whatever tab of this type is in the dock. This must not run before
      // the tabs are copied, since their state would be gone.
      const close = await di.inject(closeTabsForKindInjectionToken, olderDockId);
      await close(installChartTabType, () => true);
    },
);

export const migrateIntoClusterScopedDockViewsInjectable = make(
  "migrate-into-cluster-scoped-dock-views",
  (di) =>
    di.inject(migrateDataIntoClusterSpecificDocksInjectionToken)({
      getMigratePersistedStates: di.inject(getMigratePersistedStatesInjectable),
      getRemovePersistedStatesForDock: di.inject(getRemovePersistedStatesForDockInjectable),
    }),
);

export const intoClusterScopedDockViewsMigration = getInjectable({
  id: "into-cluster-scoped-dock-views-migration",
  injectionToken: installChartTabMigrationInjectionToken,
  // The number gives the place of this migration among those under the same token.
  instantiate: (di) => ({
    orderNumber: 1,
    migrate: di.inject(migrateIntoClusterScopedDockViewsInjectable),
  }),
});
