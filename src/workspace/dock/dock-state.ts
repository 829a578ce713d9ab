import { isObject } from "#core/utilities/values/defined.ts";
import { hasStringProperty, isNumber } from "#core/utilities/values/guards.ts";
import type { DockTab } from "./contracts.ts";

// What a dock keeps, and how that changes. No change touches what was there before.

export type DockState = {
  readonly tabs: readonly DockTab[];
  /** Those that have left the strip to be shown elsewhere. Whoever shows them gives them back, or closes them. */
  readonly releasedTabs?: readonly DockTab[];
  readonly selectedTabId?: string | undefined;
  readonly isOpen: boolean;
  /** Covers the main view's tabs. */
  readonly isFullSize: boolean;
  /** In pixels. */
  readonly height: number;
};

export const emptyDock: DockState = { tabs: [], isOpen: false, isFullSize: false, height: 300 };

const isDockTab = (kept: unknown): kept is DockTab =>
  isObject(kept) && hasStringProperty(kept, "id") && hasStringProperty(kept, "type");

const selectTabs = (kept: unknown): readonly DockTab[] =>
  Array.isArray(kept) ? kept.filter(isDockTab) : [];

/** Makes sense of what was kept, whatever has happened to it. */
export const repairDock = (kept: unknown): DockState => {
  const dock: Partial<DockState> = isObject(kept) ? kept : {};

  return {
    ...emptyDock,
    ...dock,
    tabs: selectTabs(dock.tabs),
    releasedTabs: selectTabs(dock.releasedTabs),
    height: isNumber(dock.height) ? dock.height : emptyDock.height,
  };
};

/** Makes a dock of its tabs alone, and shows them. */
export const restoreDock = (keptTabs: unknown): DockState => {
  const tabs = selectTabs(keptTabs);

  return { ...emptyDock, tabs, isOpen: tabs.length > 0 };
};

/** Opens the dock, too. */
export const selectTab = (dock: DockState, tabId: string): DockState =>
  dock.tabs.some(({ id }) => id === tabId) ? { ...dock, selectedTabId: tabId, isOpen: true } : dock;

export const getAllTabs = ({ tabs, releasedTabs = [] }: DockState): readonly DockTab[] => [
  ...tabs,
  ...releasedTabs,
];

/** Adds a tab at the end unless it is there, and selects it. One that was released comes back as it was. */
export const addTab = (dock: DockState, tab: DockTab): DockState => {
  const { tabs, releasedTabs = [] } = dock;

  return selectTab(
    tabs.some(({ id }) => id === tab.id)
      ? dock
      : {
          ...dock,
          tabs: [...tabs, releasedTabs.find(({ id }) => id === tab.id) ?? tab],
          releasedTabs: releasedTabs.filter(({ id }) => id !== tab.id),
        },
    tab.id,
  );
};

/** In the place of a selected one comes the next, or the one before. A dock without tabs collapses. */
export const removeTabs = (dock: DockState, tabIds: readonly string[]): DockState => {
  const tabs = dock.tabs.filter(({ id }) => !tabIds.includes(id));
  const selected = dock.tabs.findIndex(({ id }) => id === dock.selectedTabId);
  const isKept = (tab: DockTab) => tabs.includes(tab);
  const successor =
    dock.tabs.slice(selected).find(isKept) ?? dock.tabs.slice(0, selected).findLast(isKept);

  return {
    ...dock,
    tabs,
    selectedTabId: successor?.id,
    isOpen: dock.isOpen && tabs.length > 0,
    isFullSize: dock.isFullSize && tabs.length > 0,
  };
};

export const releaseTab = (dock: DockState, tabId: string): DockState => ({
  ...removeTabs(dock, [tabId]),
  releasedTabs: [...(dock.releasedTabs ?? []), ...dock.tabs.filter(({ id }) => id === tabId)],
});

export const removeReleasedTab = (dock: DockState, tabId: string): DockState => ({
  ...dock,
  releasedTabs: dock.releasedTabs?.filter(({ id }) => id !== tabId) ?? [],
});

export const renameTab = (dock: DockState, tabId: string, title: string): DockState => ({
  ...dock,
  tabs: dock.tabs.map((tab) => (tab.id === tabId ? { ...tab, title } : tab)),
});
