import type { IComputedValue, IObservableValue } from "mobx";
import { type ComponentType, createContext, type Ref, use } from "react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectionTokenComponent2 } from "#core/container/components/injection-token-component.tsx";
import type { Di } from "#core/container/di.ts";
import {
  getInjectable,
  getKeyedSingletonCompositeKey,
  lifecycleEnum,
} from "#core/container/injectable.ts";
import {
  getInjectionToken2,
  getServiceInjectionToken,
  getTypedSpecifier,
} from "#core/container/injection-token.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import type { Bounds } from "#desktop/contracts.ts";
import type { PersistableState, Persisted } from "#storage/persisted-state/contracts.ts";
import { getDropDownMenuKind } from "#ui/components/drop-down-menu/contracts.ts";
import type { DraggableItem } from "#ui/elements/drag/dragged-items.ts";
import {
  getTabHostKind,
  getTabKindId,
  parseTabKindId,
  type TabToLookUp,
} from "#workspace/tabs/contracts.ts";

// Each cluster has a dock below its views, with tabs for work such as terminals and editors. It is the tab
// host whose id is the cluster's.

export const dockTabHostKind = getTabHostKind("dock");

/** A tab as a dock keeps it. */
export type DockTab = {
  /** The dock's own name of the tab. */
  readonly id: string;
  /** The type of an older tab, or the id of a kind. */
  readonly type: string;
  /** What a kind calls its tab. Older tabs have none. */
  readonly kindTabId?: string | undefined;
  /** The label of an older tab. */
  readonly title: string;
};

/** Names a tab of a dock: an older tab's components are given it. */
export type DockTabProps = { readonly dockId: string; readonly tabId: string };

/** The id of a cluster's dock. */
export const clusterScopedDockIdInjectionToken = getInjectionToken2<
  (clusterId: string) => Promise<string>
>({ id: "cluster-scoped-dock-id", cardinality: "one" })();

// Types of tabs are kinds for which the dock keeps a title, and whose tabs it knows by its own ids. They stand in
// a scope of their own, so that a tab stays the user's whatever feature declares its type (`declaring/`).

const scopeIdOfDockTabTypes = "older-dock-tab-type";

export const scopeOfDockTabTypes = [scopeIdOfDockTabTypes] as const;

/** Nothing for the id of a kind without a type. */
export const olderDockTabTypeOf = (kindId: string): string | undefined => {
  const { kind, scopeIds } = parseTabKindId(kindId);

  return scopeIds[0] === scopeIdOfDockTabTypes ? kind : undefined;
};

export const kindIdOfOlderDockTabType = (type: string): string =>
  getTabKindId(type, scopeOfDockTabTypes);

/** By which a dock finds the tab as its host. */
export const kindTabOfDockTab = (dockId: string, { id, type, kindTabId }: DockTab): TabToLookUp =>
  kindTabId === undefined
    ? { tabHostId: dockId, kind: kindIdOfOlderDockTabType(type), tabId: id }
    : { tabHostId: dockId, kind: type, tabId: kindTabId };

export type DockTabTitleProps = DockTabProps & { readonly Icon: ComponentType };

/** The header of a tab that has a title: its icon, the title, and the actions of its type. */
export const DockTabTitle = getInjectionTokenComponent2<DockTabTitleProps>({
  id: "dock-tab-title",
})();

// Extensions may contribute to a type of tabs, or bring one, by the parts of its tabs.

/** The content of the tabs of a type: `dockTabContentInjectionToken.for("terminal")` */
export const dockTabContentInjectionToken = getInjectionToken2<() => ComponentType<DockTabProps>>({
  id: "dock-tab-content",
  cardinality: "zero-or-many",
})();

/** The first one is shown. */
export const dockTabIconInjectionToken = getInjectionToken2<() => ComponentType>({
  id: "dock-tab-icon",
  cardinality: "zero-or-many",
})();

/** After the label of a tab of the type. */
export const dockTabActionInjectionToken = getInjectionToken2<() => ComponentType<DockTabProps>>({
  id: "dock-tab-action",
  cardinality: "zero-or-many",
})();

export const dockTabOnCloseInjectionToken = getInjectionToken2<
  () => (tab: DockTabProps) => unknown
>({ id: "dock-tab-on-close", cardinality: "zero-or-many" })();

/** Tells whether text would be lost with a tab of the type. Then the user is asked before it closes. */
export const dockTabHasUnsavedTextInjectionToken = getInjectionToken2<
  () => (tab: DockTabProps) => boolean | Promise<boolean>
>({ id: "dock-tab-has-unsaved-text", cardinality: "zero-or-many" })();

export const dockTabOnFocusInjectionToken = getInjectionToken2<
  () => (tab: DockTabProps) => unknown
>({ id: "dock-tab-on-focus", cardinality: "zero-or-many" })();

/**
 * One instance for each tab of a dock, for injectables that take a tab's `DockTabProps`. What should end with
 * the tab is made by `getAutoCleaningDockTabLifecycleDataInjectableBunch`.
 */
export const dockTabLifecycle = lifecycleEnum.keyedSingleton({
  getInstanceKey: (_di: Di, { dockId, tabId }: DockTabProps) =>
    getKeyedSingletonCompositeKey(dockId, tabId),
});

/**
 * Something that exists once for each tab of an older type, until the tab closes:
 *
 *     export const searchOfTerminal = getAutoCleaningDockTabLifecycleDataInjectableBunch({
 *       id: "search-of-terminal",
 *       tabType: "terminal",
 *       instantiate: (di, { dockId, tabId }) => createSearch(),
 *       onClose: (search) => search.stop(),
 *     });
 *
 *     di.inject(searchOfTerminal.data, { dockId, tabId });
 */
export const getAutoCleaningDockTabLifecycleDataInjectableBunch = <Data>({
  id,
  tabType,
  instantiate,
  onClose,
}: {
  readonly id: string;
  readonly tabType: string;
  readonly instantiate: (di: Di, tab: DockTabProps) => Data;
  readonly onClose?: (data: Data) => unknown;
}) => {
  const toKey = ({ dockId, tabId }: DockTabProps) => `${dockId}/${tabId}`;

  const endings = getInjectable({
    id: `endings-of-${id}`,
    instantiate: () => new Map<string, () => unknown>(),
  });

  const data = getInjectable({
    id,
    lifecycle: dockTabLifecycle,
    instantiate: (di, tab: DockTabProps) => {
      const instance = instantiate(di, tab);

      // An injectable can purge nothing but itself.
      di.inject(endings).set(toKey(tab), () => {
        di.purge(data, tab.dockId, tab.tabId);

        return onClose?.(instance);
      });

      return instance;
    },
  });

  return getInjectableBunch({
    _private: endings,
    data,
    cleaner: getInjectable({
      id: `clean-${id}`,
      injectionToken: dockTabOnCloseInjectionToken.for(tabType),
      instantiate: (di) => (tab) => {
        const end = di.inject(endings).get(toKey(tab));
        di.inject(endings).delete(toKey(tab));

        return end?.();
      },
    }),
  });
};

// What can be done with a dock: `di.inject(tabsInjectionToken, dockId)`

export const tabsInjectionToken = getInjectionToken2<
  (dockId: string) => Promise<IComputedValue<readonly DockTab[]>>
>({ id: "dock:tabs", cardinality: "one" })();

export const hasTabsInjectionToken = getInjectionToken2<
  (dockId: string) => Promise<IComputedValue<boolean>>
>({ id: "dock:has-tabs", cardinality: "one" })();

export const selectedTabIdInjectionToken = getInjectionToken2<
  (dockId: string) => Promise<IComputedValue<string | undefined>>
>({ id: "dock:selected-tab-id", cardinality: "one" })();

export const selectTabByIdInjectionToken = getInjectionToken2<
  (dockId: string) => Promise<(tabId: string) => void>
>({ id: "dock:select-tab-by-id", cardinality: "one" })();

/** Opens a new tab of an older type, and gives its id. */
export const createTabInjectionToken = getInjectionToken2<
  (dockId: string) => Promise<(tab: { readonly type: string; readonly title: string }) => string>
>({ id: "dock:create-tab", cardinality: "one" })();

/** Adds a tab that has an id already, and selects it. */
export const pushTabInjectionToken = getInjectionToken2<
  (dockId: string) => Promise<(tab: DockTab) => void>
>({ id: "dock:push-tab", cardinality: "one" })();

export const renameTabInjectionToken = getInjectionToken2<
  (dockId: string) => Promise<(tabId: string, title: string) => void>
>({ id: "dock:rename-tab", cardinality: "one" })();

type CloseTabOfDock = (dockId: string) => Promise<(tabId: string) => Promise<void>>;

export const closeTabInjectionToken = getInjectionToken2<CloseTabOfDock>({
  id: "dock:close-tab",
  cardinality: "one",
})();

export const closeSpecificTabInjectionToken = getInjectionToken2<
  (tab: DockTabProps) => Promise<() => Promise<void>>
>({ id: "dock:close-specific-tab", cardinality: "one" })();

export const closeOtherTabsInjectionToken = getInjectionToken2<CloseTabOfDock>({
  id: "dock:close-other-tabs",
  cardinality: "one",
})();

export const closeTabsToRightInjectionToken = getInjectionToken2<CloseTabOfDock>({
  id: "dock:close-tabs-to-right",
  cardinality: "one",
})();

export const closeAllTabsInjectionToken = getInjectionToken2<
  (dockId: string) => Promise<() => Promise<void>>
>({ id: "dock:close-all-tabs", cardinality: "one" })();

export const closeTabsForKindInjectionToken = getInjectionToken2<
  (dockId: string) => Promise<(type: string, matches: (tabId: string) => boolean) => Promise<void>>
>({ id: "dock:close-tabs-for-kind", cardinality: "one" })();

/** The titles of those tabs whose text would be lost with them. */
export const getUnsavedTabsInjectionToken = getInjectionToken2<
  (dockId: string) => () => Promise<readonly string[]>
>({ id: "dock:get-unsaved-tabs", cardinality: "one" })();

export const isOpenInjectionToken = getInjectionToken2<
  (dockId: string) => Promise<IComputedValue<boolean>>
>({ id: "dock:is-open", cardinality: "one" })();

export const setIsOpenInjectionToken = getInjectionToken2<
  (dockId: string) => Promise<(isOpen: boolean) => void>
>({ id: "dock:set-is-open", cardinality: "one" })();

/** Lets the user see the dock of a cluster, from whatever window. */
export const bringDockToFrontInjectionToken = getInjectionToken2<
  () => (clusterId: string) => Promise<unknown>
>({ id: "dock:bring-to-front", cardinality: "zero-or-one" })();

/** Shows some page of a cluster in the main view, which has none open. */
export const showPageOfClusterInjectionToken = getInjectionToken2<
  () => (clusterId: string) => Promise<unknown>
>({ id: "dock:show-page-of-cluster", cardinality: "zero-or-one" })();

/** Calls back whenever the size of the dock changes, until the function that it gives is called. */
export const onResizeInjectionToken = getInjectionToken2<
  (dockId: string) => (callback: () => void) => Disposer
>({ id: "dock:on-resize", cardinality: "one" })();

/** The reference by which the element of the dock is measured. */
export const measureDockInjectionToken = getInjectionToken2<(dockId: string) => Ref<HTMLElement>>({
  id: "dock:measure",
  cardinality: "one",
})();

export const getMaxHeightInjectionToken = getInjectionToken2<(dockId: string) => () => number>({
  id: "dock:get-max-height",
  cardinality: "one",
})();

/** Where the dock is in the window. Nothing while it is not shown. */
export const getBoundsOfDockInjectionToken = getInjectionToken2<
  (dockId: string) => () => Bounds | undefined
>({ id: "dock:get-bounds", cardinality: "one" })();

/** Called when a dock is gone for good, with its cluster. */
export const onDockViewDestroyInjectionToken = getInjectionToken2<
  () => (dockId: string) => unknown
>({ id: "dock:on-destroy", cardinality: "zero-or-many" })();

/** Ends a dock with all that is kept for it. */
export const destroyDockInjectionToken = getInjectionToken2<
  (dockId: string) => () => Promise<void>
>({ id: "dock:destroy", cardinality: "one" })();

/** A persisted value that goes with a tab. */
export const getDockViewTabLifespanPersistedInjectionToken = getServiceInjectionToken<
  <State extends PersistableState>(
    tab: DockTabProps,
    name: string,
    localState: State,
  ) => Persisted<State>
>("dock:get-tab-lifespan-persisted");

/** The input that a tab was opened with: `di.inject(getTabInputInjectionToken)<ReleaseToUpgrade>(tab)` */
export const getTabInputInjectionToken =
  getServiceInjectionToken<
    <Input>(tab: DockTabProps) => Persisted<IObservableValue<Input | undefined>>
  >("dock:get-tab-input");

/** Opens a new tab of an older type, and keeps with it what it is for. */
export const openTabForInputInjectionToken = getInjectionToken2<
  (
    dockId: string,
  ) => (tab: Pick<DockTab, "type" | "title"> & { readonly input: object }) => Promise<DockTabProps>
>({ id: "dock:open-tab-for-input", cardinality: "one" })();

/** A persisted value that goes with a dock. */
export const getDockViewLifespanPersistedInjectionToken = getServiceInjectionToken<
  <State extends PersistableState>(
    dockId: string,
    name: string,
    localState: State,
  ) => Persisted<State>
>("dock:get-lifespan-persisted");

/** A text that the user works on in a tab. */
export type Draft = {
  /** Nothing while there is none. */
  readonly text: IComputedValue<string | undefined>;
  readonly isLoaded: IComputedValue<boolean>;
  readonly untilLoaded: () => Promise<unknown>;
  readonly set: (text: string | undefined) => void;
};

/**
 * Keeps a text for the next start, after each pause in typing, until its tab closes. One that is secret outlives
 * the page alone. It is on no disk, nor is what was kept before it became so:
 *
 *     const draft = di.inject(getDraftInjectionToken)({ dockId, tabId }, "draft", isSecret);
 */
export const getDraftInjectionToken =
  getServiceInjectionToken<
    (tab: DockTabProps, name: string, isSecret: (text: string) => boolean) => Draft
  >("dock:get-draft");

/** The keyboard shortcuts of this scope act while the focus is in a dock, whose id they are given. */
export const dockShortcutScope = "dock-view";

/** A dock is at least this high, in pixels. */
export const minHeight = 100;

/** Below the button that adds a tab: each feature that has tabs to open puts a row there. */
export const dockNewTabMenuKind = getDropDownMenuKind<{ readonly clusterId: string }>()(
  "dock-new-tab-menu",
);

export const dockTabMenuKind = getTypedSpecifier<
  DockTabProps & { readonly kindTab?: TabToLookUp }
>()("dock-tab-menu");

// For the content of a tab

export const dockTabIdentity = createContext<DockTabProps | undefined>(undefined);

/** The colour that a tab's icon is drawn in. */
export const dockTabIconColor = createContext("currentColor");

/** The tab whose icon or content the component is in. */
export const useDockTabIdentity = (): DockTabProps => {
  const identity = use(dockTabIdentity);

  if (!identity) {
    throw new Error("Tried to use the tab of a dock in a component that is in none.");
  }

  return identity;
};

/**
 * Whether what a tab shows may take the focus as it appears: the user has just opened the tab, or is in the dock.
 * What was there already when he came by stays as it is.
 */
export const dockTabTakesFocusContext = createContext(false);

// A released tab has left the strip to be shown elsewhere, and keeps all its data. Whoever releases one takes it
// back, or closes it.

type ChangeTabOfDock = (dockId: string) => Promise<(tabId: string) => Promise<void>>;

export const releaseTabInjectionToken = getInjectionToken2<ChangeTabOfDock>({
  id: "dock:release-tab",
  cardinality: "one",
})();

export const releasedTabsInjectionToken = getInjectionToken2<
  (dockId: string) => Promise<IComputedValue<readonly DockTab[]>>
>({ id: "dock:released-tabs", cardinality: "one" })();

export const findReleasedTabInjectionToken = getInjectionToken2<
  (dockId: string) => Promise<(tabId: string) => DockTab | undefined>
>({ id: "dock:find-released-tab", cardinality: "one" })();

/** Puts a released tab into the strip again, and selects it. */
export const takeBackTabInjectionToken = getInjectionToken2<ChangeTabOfDock>({
  id: "dock:take-back-tab",
  cardinality: "one",
})();

export const closeReleasedTabInjectionToken = getInjectionToken2<ChangeTabOfDock>({
  id: "dock:close-released-tab",
  cardinality: "one",
})();

/** Lets a kind end what it keeps for a tab. */
export const forgetKindTabOfDockInjectionToken =
  getServiceInjectionToken<(tab: TabToLookUp) => Promise<void>>("dock:forget-kind-tab");

/** What stands in the header of a tab, for a place outside the dock. */
export const ReleasedDockTabTitle = getInjectionTokenComponent2<DockTabProps>({
  id: "released-dock-tab-title",
})();

export const ReleasedDockTabContent = getInjectionTokenComponent2<DockTabProps>({
  id: "released-dock-tab-content",
})();

/** A place that shows tabs instead of their docks, which keep them all the same. */
export type ShownElsewhere = {
  /** Read reactively. */
  readonly has: (tab: DockTabProps) => boolean;
  readonly focus: (tab: DockTabProps) => Promise<unknown>;
  /** Called once the dock has closed the tab. */
  readonly close: (tab: DockTabProps) => Promise<unknown>;
};

export const dockTabsShownElsewhereInjectionToken = getInjectionToken2<() => ShownElsewhere>({
  id: "dock-tabs-shown-elsewhere",
  cardinality: "zero-or-many",
})();

/** Lets tabs be dragged to a place that shows them instead of their docks. Nothing for one that stays. */
export const dockTabDraggableInjectionToken = getInjectionToken2<
  () => (tab: DockTabProps) => { readonly $draggable: DraggableItem } | undefined
>({ id: "dock-tab-draggable", cardinality: "zero-or-one" })();

/** There only for what is shown outside its dock. It tells of changes of the size in the dock's place. */
export const dockTabShownElsewhereContext = createContext<
  { readonly onResize: (callback: () => void) => Disposer } | undefined
>(undefined);
