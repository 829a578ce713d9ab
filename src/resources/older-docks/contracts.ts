import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { SingleOrMany } from "#core/utilities/values/types.ts";

// In older versions each page of a cluster had a dock, and now each cluster has one. Who keeps data for docks or their
// tabs takes these steps as a migration of his own. A step changes nothing until it has found all there is to change.

/** The dock that a tab of the main view had. */
export const toOlderDockId = (mainViewTabId: string): string => `dock-for-${mainViewTabId}`;

/** Changes state at once. */
export type Action = () => unknown;

export type PreviousPersistedState<Data> = {
  /** Nothing if none was kept. */
  readonly data: Data | undefined;
  readonly remove: Action;
};

export type MigrationOfDockTabs<Data> = {
  readonly getPreviousPersistedState: (
    dockId: string,
    tabId: string,
  ) => Promise<PreviousPersistedState<Data>>;
  /** Makes the tab and its data anew, in the dock of the cluster. */
  readonly getActions: (
    dockId: string,
    tabId: string,
    clusterId: string,
    data: Data,
  ) => Promise<SingleOrMany<Action>>;
};

/** For data of the tabs of a type: `di.inject(migrateDataForMainViewTabDocksInjectionToken, "terminal")({ … })` */
export const migrateDataForMainViewTabDocksInjectionToken = getInjectionToken2<
  (dockTabType: string) => <Data>(migration: MigrationOfDockTabs<Data>) => () => Promise<void>
>({ id: "migrate-data-for-main-view-tab-docks", cardinality: "one" })();

export type MigrationOfDocks = {
  readonly getMigratePersistedStates: (
    olderDockId: string,
    clusterDockId: string,
  ) => Promise<Action>;
  readonly getRemovePersistedStatesForDock: (olderDockId: string) => Action;
};

/** For data of docks. */
export const migrateDataIntoClusterSpecificDocksInjectionToken = getServiceInjectionToken<
  (migration: MigrationOfDocks) => () => Promise<void>
>("migrate-data-into-cluster-specific-docks");
