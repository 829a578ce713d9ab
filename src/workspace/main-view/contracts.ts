import type { IComputedValue, IObservableValue, ObservableSet } from "mobx";
import type { ComponentType } from "react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable } from "#core/container/injectable.ts";
import {
  type AnyToken,
  getInjectionToken2,
  getServiceInjectionToken,
  getTypedSpecifier,
} from "#core/container/injection-token.ts";
import { getInjectableForInstantiable, type Instantiable } from "#core/container/instantiable.ts";
import type { Bounds } from "#desktop/contracts.ts";
import type { PersistableState, Persisted } from "#storage/persisted-state/contracts.ts";
import { getDraggableContext } from "#ui/elements/drag/dragged-items.ts";
import { getTabHostKind, type TabToLookUp } from "#workspace/tabs/contracts.ts";

// The middle of the application window: groups of tabs side by side. The selected tab of the group that the
// user is in is the tab in front, whose cluster the rest of the window follows.

export const mainViewTabHostKind = getTabHostKind("main-view");

/** A tab as the main view keeps it. */
export type MainViewTab = {
  /** The main view's own name of the tab. */
  readonly id: string;
  /** The type of an older tab, or the id of a kind. */
  readonly type: string;
  /** What a kind calls its tab. Older tabs have none. */
  readonly kindTabId?: string | undefined;
  readonly groupId: string;
  readonly orderNumber: number;
};

export type MainViewTabGroup = {
  readonly id: string;
  readonly tabIds: readonly string[];
  readonly selectedTabId: string | undefined;
  /** The tab that the next preview takes the place of. */
  readonly ephemeralTabId: string | undefined;
  /** Between 0 and 1. */
  readonly widthShare: number;
  readonly isFocused: boolean;
};

// The tab in front

/** Nothing while the tab in front is about no cluster. */
export const activeTabClusterIdInjectionToken =
  getServiceInjectionToken<() => Promise<string | undefined>>("active-tab-cluster-id");

export const activeTabClusterIdReactiveInjectionToken = getServiceInjectionToken<
  IComputedValue<string | undefined>
>("active-tab-cluster-id-reactive");

/** The cluster that the user chose or brought to the front last: by its name, in the navigator or by a tab. */
export const currentClusterIdInjectionToken =
  getServiceInjectionToken<IObservableValue<string | undefined>>("current-cluster-id");

export const activeTabDockIdInjectionToken =
  getServiceInjectionToken<() => Promise<string | undefined>>("active-tab-dock-id");

export const activeTabDockIdReactiveInjectionToken = getServiceInjectionToken<
  IComputedValue<string | undefined>
>("active-tab-dock-id-reactive");

/** Which cluster a tab is about. Whoever has such tabs tells it; the first answer counts. */
export const clusterIdOfTabInjectionToken = getInjectionToken2<
  () => (tab: MainViewTab) => string | undefined
>({ id: "cluster-id-of-main-view-tab", cardinality: "zero-or-many" })();

/** The same for any tab that the main view could show, wherever it is. */
export const clusterIdOfAddressedTabInjectionToken = getServiceInjectionToken<
  (tab: TabToLookUp) => string | undefined
>("cluster-id-of-addressed-tab");

export const selectedTabIdInjectionToken = getServiceInjectionToken<
  Promise<IComputedValue<string | undefined>>
>("main-view:selected-tab-id");

export const selectedTabIdReactiveInjectionToken = getServiceInjectionToken<
  IComputedValue<string | undefined>
>("main-view:selected-tab-id-reactive");

export const selectedTabReactiveInjectionToken = getServiceInjectionToken<
  IComputedValue<MainViewTab | undefined>
>("main-view:selected-tab-reactive");

export const mainViewTabIsInFrontInjectionToken = getInjectionToken2<
  (tabId: string) => IComputedValue<boolean>
>({ id: "main-view:tab-is-in-front", cardinality: "one" })();

// Older types of tabs: the main view knows them by its own ids alone. New ones are kinds of tabs.

type OfTab = { readonly tabId: string };

export type MainViewItem = {
  readonly type: string;
  /** The label of its tabs, unless `getCurrentTitle` gives another. */
  readonly title: string;
  readonly content: ComponentType<OfTab>;
  /** The whole header of a tab, in the place of icon and label. */
  readonly Title?: ComponentType<OfTab>;
  readonly icon?: ComponentType<OfTab>;
  /** Read reactively. */
  readonly getCurrentTitle?: (tabId: string) => string | undefined;
  /** The line above the tab in front, as a colour of CSS. Read reactively. */
  readonly getCurrentTabBorderColor?: (tabId: string) => string | undefined;
};

export const mainViewItemInjectionToken = getInjectionToken2<() => MainViewItem>({
  id: "main-view-item",
  cardinality: "zero-or-many",
})();

export const mainViewItemForInjectionToken = getInjectionToken2<
  (type: string) => IComputedValue<MainViewItem | undefined>
>({ id: "main-view:item-for", cardinality: "one" })();

const olderTabPrefix = "older-tab-type:";

/** Nothing for the id of a real kind. */
export const olderTabTypeOf = (kindId: string): string | undefined =>
  kindId.startsWith(olderTabPrefix) ? kindId.slice(olderTabPrefix.length) : undefined;

/** The kind that older tabs of a type are looked up by. */
export const kindIdOfOlderTabType = (type: string): string => `${olderTabPrefix}${type}`;

/** Opens a new tab of an older type, and gives its id. `prepare` keeps what the tab needs before it is shown. */
type CreateTab = (prepare?: (tabId: string) => unknown) => Promise<string>;

export const createTabInjectionToken = getInjectionToken2<(type: string) => Promise<CreateTab>>({
  id: "main-view:create-tab",
  cardinality: "one",
})();

/** As `createTab`, in the place of the group's preview. */
export const createEphemeralTabInjectionToken = getInjectionToken2<
  (type: string) => Promise<CreateTab>
>({ id: "main-view:create-ephemeral-tab", cardinality: "one" })();

type FindTabId = (matches: (tabId: string) => boolean) => string | undefined;

/** Among the tabs of an older type. */
export const findTabIdInjectionToken = getInjectionToken2<(type: string) => Promise<FindTabId>>({
  id: "find-tab-id",
  cardinality: "one",
})();

export const findVisibleTabIdInjectionToken = getInjectionToken2<
  (type: string) => Promise<FindTabId>
>({ id: "main-view:find-visible-tab-id", cardinality: "one" })();

// Tabs by the main view's ids

export const tabsInjectionToken =
  getServiceInjectionToken<Promise<IComputedValue<readonly MainViewTab[]>>>("main-view:tabs");

/** Whether something that was kept can be a tab of the main view. */
export const isTabMetadataValidInjectionToken = getServiceInjectionToken<
  (kept: unknown) => boolean
>("main-view:is-tab-metadata-valid");

export const visibleTabsInjectionToken =
  getServiceInjectionToken<Promise<IComputedValue<readonly MainViewTab[]>>>(
    "main-view:visible-tabs",
  );

/** A reason to keep tabs out of the strips for a while. They stay open. */
export type TabVisibilityScope = {
  /** Read reactively. */
  readonly isHidden: (tab: MainViewTab) => boolean;
  /** Lets all tabs be seen again. */
  readonly reset: () => void;
};

export const tabVisibilityScopeInjectionToken = getInjectionToken2<() => TabVisibilityScope>({
  id: "main-view:tab-visibility-scope",
  cardinality: "zero-or-many",
})();

export const tabIsHiddenInjectionToken = getInjectionToken2<
  (tabId: string) => IComputedValue<boolean>
>({ id: "main-view:tab-is-hidden", cardinality: "one" })();

export const mainViewTabIdsInjectionToken =
  getServiceInjectionToken<() => Promise<readonly string[]>>("main-view-tab-ids");

export const mainViewTabIdsReactiveInjectionToken = getServiceInjectionToken<
  IComputedValue<readonly string[]>
>("main-view-tab-ids-reactive");

export const numberOfTabsInjectionToken = getServiceInjectionToken<IComputedValue<number>>(
  "main-view:number-of-tabs",
);

/** The address of a tab of whatever kind. Nothing for one that is not open. */
export const tabOfMainViewTabInjectionToken = getServiceInjectionToken<
  Promise<(tabId: string) => TabToLookUp | undefined>
>("main-view:tab-of-main-view-tab");

/** Resolves once the history has it, too. */
export const selectTabByIdInjectionToken =
  getServiceInjectionToken<Promise<(tabId: string) => Promise<void>>>("select-tab-by-id");

/** Gives the keyboard to what the selected tab shows, unless something there has it already. */
export const focusViewInFrontInjectionToken =
  getServiceInjectionToken<() => void>("focus-view-in-front");

export const selectFirstVisibleTabInjectionToken = getServiceInjectionToken<() => Promise<void>>(
  "main-view:select-first-visible-tab",
);

export const ephemeralTabIdInjectionToken = getServiceInjectionToken<
  IComputedValue<string | undefined>
>("main-view:ephemeral-tab-id");

export const setTabAsNotEphemeralInjectionToken = getInjectionToken2<() => (tabId: string) => void>(
  { id: "main-view:set-tab-as-not-ephemeral", cardinality: "one" },
)();

export const closeTabInjectionToken =
  getServiceInjectionToken<(tabId: string) => Promise<void>>("main-view:close-tab");

export const closeTabsInjectionToken =
  getServiceInjectionToken<(tabIds: readonly string[]) => Promise<void>>("main-view:close-tabs");

export const closeSelectedTabInjectionToken = getServiceInjectionToken<() => Promise<void>>(
  "main-view:close-selected-tab",
);

export const closeAllTabsInjectionToken = getServiceInjectionToken<() => Promise<void>>(
  "main-view:close-all-tabs",
);

/** Closes those tabs of a type that match. */
export const closeTabsForKindInjectionToken = getInjectionToken2<
  (type: string) => Promise<(matches: (tabId: string) => boolean) => Promise<void>>
>({ id: "main-view:close-tabs-for-kind", cardinality: "one" })();

export const onTabCloseInjectionToken = getInjectionToken2<() => (tab: MainViewTab) => unknown>({
  id: "main-view:on-tab-close",
  cardinality: "zero-or-many",
})();

export const onSelectedTabChangeInjectionToken = getInjectionToken2<
  () => Promise<(tabId: string) => unknown>
>({ id: "main-view:on-selected-tab-change", cardinality: "zero-or-many" })();

/**
 * A persisted value that goes with a tab:
 *
 *     const getPersisted = di.inject(getMainViewTabLifespanPersistedInjectionToken);
 *     const filter = await getPersisted(tabId, "pod-filter", observable.box("", { deep: false })).promise();
 */
export const getMainViewTabLifespanPersistedInjectionToken = getServiceInjectionToken<
  <State extends PersistableState>(
    tabId: string,
    name: string,
    localState: State,
  ) => Persisted<State>
>("main-view:get-tab-lifespan-persisted");

/** The tabs that a window of their own shows through the main view's presentation. */
export const tabIdsShownOutsideMainViewInjectable = getServiceInjectionToken<ObservableSet<string>>(
  "main-view:tab-ids-shown-outside",
);

// Groups

export const mainViewTabGroupsInjectionToken =
  getServiceInjectionToken<IComputedValue<readonly MainViewTabGroup[]>>("main-view:tab-groups");

export const moveTabToGroupInjectionToken = getServiceInjectionToken<
  (tabId: string, groupId: string, index?: number) => void
>("main-view:move-tab-to-group");

/** Brings all tabs together in one group. */
export const gatherMainViewTabGroupsInjectionToken = getServiceInjectionToken<() => Promise<void>>(
  "main-view:gather-tab-groups",
);

export type MainViewTabLayout = {
  readonly groups: readonly {
    readonly tabIds: readonly string[];
    readonly selectedTabId: string | undefined;
    readonly widthShare: number;
  }[];
  readonly focusedGroupIndex: number;
};

/** The tabs that can be seen, in their groups. */
export const getMainViewTabLayoutInjectionToken = getInjectionToken2<
  () => () => Promise<MainViewTabLayout>
>({ id: "main-view:get-tab-layout", cardinality: "zero-or-one" })();

export type MainViewTabArrangement = {
  readonly groups: readonly {
    readonly tabIds: readonly string[];
    readonly widthShare?: number | undefined;
  }[];
  readonly focusedGroupIndex?: number | undefined;
};

export const arrangeMainViewTabsInjectionToken = getInjectionToken2<
  () => (arrangement: MainViewTabArrangement) => Promise<void>
>({ id: "main-view:arrange-tabs", cardinality: "zero-or-one" })();

// What the main view is made of, and what others put into it

export const mainViewLeftInjectionToken = getServiceInjectionToken<ComponentType>("main-view-left");
export const mainViewRightInjectionToken =
  getServiceInjectionToken<ComponentType>("main-view-right");

/** In the column on the left whose width the user drags: the navigator stands there. */
export const mainViewLeftItemInjectionToken = getInjectionToken2<
  () => { readonly id: string; readonly Component: ComponentType; readonly orderNumber?: number }
>({ id: "main-view-left-item-injection-token", cardinality: "zero-or-many" })();

export type MainViewBottomItem = { readonly id: string; readonly Component: ComponentType };

/** Below the groups. */
export const mainViewBottomItemInjectionToken = getInjectionToken2<() => MainViewBottomItem>({
  id: "main-view-bottom-item",
  cardinality: "zero-or-many",
})();

export const getMainViewBottomItemInjectableBunch = (item: MainViewBottomItem) =>
  getInjectableBunch({
    item: getInjectable({
      id: `main-view-bottom-item:${item.id}`,
      injectionToken: mainViewBottomItemInjectionToken,
      instantiate: () => item,
    }),
  });

export type MainViewTabSiblingProps = { readonly tabId: string; readonly groupId: string };

/** The group of a tab that a window of its own shows. */
export const windowOfItsOwnGroupId = "window-of-its-own";

/** Stands beside the content of every selected tab, and answers from the tab that it is given. */
export const mainViewTabSiblingComponentInjectionToken = getInjectionToken2<
  () => ComponentType<MainViewTabSiblingProps>
>({ id: "main-view-tab-sibling-component", cardinality: "zero-or-many" })();

/** The tab in front, or the one that this window of its own shows. */
export const selectedTabIdForSiblingsInjectionToken = getServiceInjectionToken<
  () => Promise<string | undefined>
>("selected-tab-id-for-siblings");

export const selectedTabIdForSiblingsReactiveInjectionToken = getServiceInjectionToken<
  IComputedValue<string | undefined>
>("selected-tab-id-for-siblings-reactive");

export type MainViewTabStripAction = {
  readonly id: string;
  readonly orderNumber?: number;
  readonly Component: ComponentType<{ readonly groupId: string; readonly isRightmost: boolean }>;
};

/** After the tabs of each group. */
export const mainViewTabStripActionInjectionToken = getInjectionToken2<
  () => MainViewTabStripAction
>({ id: "main-view-tab-strip-action", cardinality: "zero-or-many" })();

export const mainViewTabStripActionOrderNumbers = { split: 10, closeGroup: 20 } as const;

export const getMainViewTabStripActionInjectableBunch = (action: MainViewTabStripAction) =>
  getInjectableBunch({
    action: getInjectable({
      id: `main-view-tab-strip-action:${action.id}`,
      injectionToken: mainViewTabStripActionInjectionToken,
      instantiate: () => action,
    }),
  });

/** What is dragged into the main view from outside it, and is no tab of it yet. */
export type TabFromOutside = {
  /** Opens the tab, and selects it. It then moves to where the user has let it go. */
  readonly open: () => unknown;
};

/** `<Div $draggable={tabDroppedIntoMainViewContext.draggable({ open: () => showPods(clusterId) })} />` */
export const tabDroppedIntoMainViewContext = getDraggableContext<TabFromOutside>();

type TabDropPlaceBehaviour = {
  /** Where a tab can be let go, in the window's pixels. Nothing for a tab that is not taken here. */
  readonly boundsFor: (tab: TabToLookUp) => Bounds | undefined;
  readonly take: (tab: TabToLookUp) => unknown;
};

export type TabDropPlace = TabDropPlaceBehaviour & { readonly id: string };

/** Places outside the groups that a tab can be dragged to. */
export const tabDropPlaceInjectionToken = getInjectionToken2<() => TabDropPlace>({
  id: "tab-drop-place",
  cardinality: "zero-or-many",
})();

export const getTabDropPlaceInjectableBunch = <
  const Consumptions extends readonly AnyToken[] = readonly [],
>({
  id,
  place,
}: {
  readonly id: string;
  readonly place: Instantiable<() => TabDropPlaceBehaviour, Consumptions>;
}) => {
  const behaviour = getInjectableForInstantiable(`tab-drop-place:${id}:behaviour`, place);

  return getInjectableBunch({
    _private: getInjectableBunch({ behaviour }),
    place: getInjectable({
      id: `tab-drop-place:${id}`,
      injectionToken: tabDropPlaceInjectionToken,
      instantiate: (di) => ({ id, ...di.inject(behaviour) }),
    }),
  });
};

// The menu of a tab

export const mainViewTabMenuKind = getTypedSpecifier<{
  readonly tabId: string;
  readonly kindTab?: TabToLookUp;
}>()("main-view-tab-menu");

export const mainViewTabMenuOrderNumbers = {
  close: 100,
  closeAll: 200,
  closeAllOthers: 300,
  closeToTheRight: 400,
  sectionEnd: 500,
} as const;

/** "Logs (3)" where there are "Logs" and "Logs (2)". */
export const computeUniqueTitle = (base: string, existing: readonly string[]): string => {
  const ordinals = existing
    .filter((title) => title.startsWith(base))
    .map((title) => /^(?: \((\d+)\))?$/.exec(title.slice(base.length)))
    .filter((match) => match !== null)
    .map(([, ordinal = "1"]) => Number(ordinal));

  return ordinals.length === 0 ? base : `${base} (${Math.max(...ordinals) + 1})`;
};
