import { type IComputedValue, observable, runInAction } from "mobx";
import { type ComponentType, createContext, createElement, type ReactNode, use } from "react";
import type { Factory } from "#core/container/alias.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectionToken2, type TypedSpecifier } from "#core/container/injection-token.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import {
  getScopedKindId,
  getTokenOfKind,
  parseScopedKindId,
} from "#core/container/scoped-kinds.ts";
import { isWindowIncomplete } from "#shell/window-messaging/contracts.ts";
import type { TShirtSize } from "#ui/elements/scale.ts";

// A tab stands in a tab host: in the main view, or in the dock of a cluster. Each is of a kind, which a
// feature declares once (`declaring/`) and then opens, finds and moves in the same way in every host.
// `main-view/opening-tabs.test.tsx` has all that a feature needs for tabs of its own.

/** Names a kind of hosts. */
export type TabHostKind = string;

export const getTabHostKind = (id: string): TabHostKind => id;

/** The name of a kind of tabs. For the compiler it is also about what they open with. */
export type TabKind<Input = unknown> = TypedSpecifier<Input, string>;

/** `export const podLogsTabKind = getTabKind<{ podId: string }>()("pod-logs");` */
export const getTabKind =
  <Input = undefined>() =>
  (name: string): TabKind<Input> =>
    name;

/** Names a kind to everybody, as it belongs to the scope that registers it. */
export const getTabKindId = getScopedKindId;

export const parseTabKindId = parseScopedKindId;

/** The props of a tab's components. */
export type TabProps = {
  /** Which host, where there are several of a kind: the id of the cluster for a dock. */
  readonly tabHostId?: string | undefined;
  /** The name that its kind opened the tab by, unique in the kind and host. */
  readonly tabId: string;
};

/** Names one tab to everybody. */
export type TabToLookUp = TabProps & {
  /** With the scopes of the kind. */
  readonly kind: string;
};

export const isSameTab = (one: TabToLookUp, other: TabToLookUp): boolean =>
  one.tabId === other.tabId && one.kind === other.kind && one.tabHostId === other.tabHostId;

export type TabPresentation = {
  readonly Component: ComponentType<TabProps>;
  /** All that stands in the tab's header but its close button. */
  readonly Title: ComponentType<TabProps>;
};

/** Where in its host a tab opens, if its opener minds: in the main view the id of a group. */
type WithTarget = { readonly target?: string | undefined };

export type OpenTabOptions<Input> = TabProps &
  WithTarget &
  ([Input] extends [undefined] ? { readonly input?: undefined } : { readonly input: Input });

// What a kind registers, each on a token for the host's kind, then for the kind and then for its scopes:
//
//     di.inject(openTabInjectionToken.for(mainViewTabHostKind).for(podLogsTabKind).for(di.scopeIds))

const getTokenOfTabs = <F extends Factory>(id: string) =>
  getInjectionToken2<F>({ id, cardinality: "zero-or-many" })((host: TabHostKind) =>
    getInjectionToken2<F>({
      id: `${id}-${host}`,
      speciality: host,
      cardinality: "zero-or-many",
    })((kind: string) => getTokenOfKind<F>(`${id}-${host}`, kind, "zero-or-one")),
  );

export const tabPresentationInjectionToken =
  getTokenOfTabs<() => TabPresentation>("tab-presentation");

export type OpenTab<Input> = (options: OpenTabOptions<Input>) => Promise<void>;

/** Opens a new tab. Fails when it is open: ask `tabIsOpen` first, and `focusTab` then. */
export const openTabInjectionToken = getInjectionToken2<() => OpenTab<never>>({
  id: "open-tab",
  cardinality: "zero-or-many",
})((host: TabHostKind) =>
  getInjectionToken2<() => OpenTab<never>>({
    id: `open-tab-${host}`,
    speciality: host,
    cardinality: "zero-or-many",
  })(<Input>(kind: TabKind<Input>) =>
    getTokenOfKind<() => OpenTab<Input>>(`open-tab-${host}`, kind),
  ),
);

export const tabIsOpenInjectionToken =
  getTokenOfTabs<() => (tab: TabProps) => Promise<boolean>>("tab-is-open");

export const tabIsOpenReactiveInjectionToken =
  getTokenOfTabs<() => (tab: TabProps) => IComputedValue<boolean>>("tab-is-open-reactive");

/** Shows the tab, if it is open. */
export const focusTabInjectionToken =
  getTokenOfTabs<() => (tab: TabProps) => Promise<void>>("focus-tab");

/** Lets a kind end what it keeps for a tab that is gone for good. */
export const forgetTabInjectionToken =
  getTokenOfTabs<() => (tab: TabToLookUp) => Promise<void>>("forget-tab");

/** The data that a kind keeps of a tab, as plain data, and in which version of its own form. */
export type KeptTab = { readonly version: number; readonly input: unknown };

/** Opens tabs of a kind afresh, after any time. */
export type TabReopening = {
  /** Nothing for a tab that can't be opened afresh. */
  readonly describe: (tab: TabProps) => Promise<KeptTab | undefined>;
  readonly canOpen: (kept: KeptTab) => boolean;
  readonly open: (kept: KeptTab, tabHostId?: string) => Promise<TabToLookUp | undefined>;
};

/** Specialised by the host's kind, and then by the id of the kind. */
export const tabReopeningInjectionToken = getInjectionToken2<() => TabReopening>({
  id: "tab-reopening",
  cardinality: "zero-or-many",
})((host: TabHostKind) =>
  getInjectionToken2<() => TabReopening>({
    id: `tab-reopening-${host}`,
    speciality: host,
    cardinality: "zero-or-many",
  })((kindId: string) =>
    getInjectionToken2<() => TabReopening>({
      id: `tab-reopening-${host}-${kindId}`,
      speciality: kindId,
      cardinality: "zero-or-one",
    })(),
  ),
);

// What a host does with its tabs, of whatever kind. Specialised by the kind of the host.

const getTokenOfHosts = <F extends Factory>(id: string) =>
  getInjectionToken2<F>({ id, cardinality: "zero-or-many" })((host: TabHostKind) =>
    getInjectionToken2<F>({ id: `${id}-${host}`, speciality: host, cardinality: "one" })(),
  );

const getOptionalTokenOfHosts = <F extends Factory>(id: string) =>
  getInjectionToken2<F>({ id, cardinality: "zero-or-many" })((host: TabHostKind) =>
    getInjectionToken2<F>({ id: `${id}-${host}`, speciality: host, cardinality: "zero-or-one" })(),
  );

/** Puts a tab into the strip and selects it: a new one, or one that had been released. */
export const presentTabInjectionToken =
  getTokenOfHosts<
    () => (options: TabToLookUp & WithTarget & { readonly input?: unknown }) => Promise<void>
  >("present-tab");

export const tabIsOpenInHostInjectionToken =
  getTokenOfHosts<() => (tab: TabToLookUp) => Promise<boolean>>("tab-is-open-in-host");

export const tabIsOpenInHostReactiveInjectionToken = getTokenOfHosts<
  () => (tab: TabToLookUp) => IComputedValue<boolean>
>("tab-is-open-in-host-reactive");

export const focusTabInHostInjectionToken =
  getTokenOfHosts<() => (tab: TabToLookUp) => Promise<void>>("focus-tab-in-host");

/** Takes a tab out of the strip without closing it. Whoever does so presents it again, or forgets it. */
export const releaseTabInjectionToken =
  getTokenOfHosts<() => (tab: TabToLookUp) => Promise<void>>("release-tab");

export const forgetReleasedTabInjectionToken =
  getTokenOfHosts<() => (tab: TabToLookUp) => Promise<void>>("forget-released-tab");

/** The presentation of a tab, while its kind is there. */
export const presentationOfTabInjectionToken =
  getTokenOfHosts<() => (tab: TabToLookUp) => IComputedValue<TabPresentation | undefined>>(
    "presentation-of-tab",
  );

/** The selected tab of a host. */
export const selectedTabInjectionToken =
  getTokenOfHosts<(tabHostId?: string) => IComputedValue<TabToLookUp | undefined>>("selected-tab");

/** Shows a spinner in the place of the tab's close button until the function that it gives is called. */
export const showTabIsBusyInjectionToken =
  getOptionalTokenOfHosts<() => (tab: TabToLookUp) => () => void>("show-tab-is-busy");

/** A record of which tabs are busy, for hosts. */
export const createBusyTabs = () => {
  const busyTabs = observable.array<{ readonly tab: TabToLookUp }>([], { deep: false });

  return {
    isBusy: (address: TabToLookUp): boolean => busyTabs.some(({ tab }) => isSameTab(tab, address)),
    add: (tab: TabToLookUp) => {
      const entry = { tab };
      runInAction(() => busyTabs.push(entry));

      return () => runInAction(() => void busyTabs.remove(entry));
    },
  };
};

/** The work of a window that shows one tab of a host, in the place of the host's strip. */
export type TabOpeningDiversion = {
  readonly shownTab: IComputedValue<TabToLookUp | undefined>;
  /** Takes a tab that was opened and is in no strip, to forget it in the end. */
  readonly showOpenedTab: (tab: TabToLookUp) => unknown;
  /** Shows a tab that the strip keeps. */
  readonly showCopyOfTab: (tab: TabToLookUp) => unknown;
};

/** Asked wherever the host opens, selects or tells of its tabs. */
export const divertTabOpeningsInjectionToken =
  getOptionalTokenOfHosts<() => () => TabOpeningDiversion | undefined>("divert-tab-openings");

/** Called with a tab that the user let go of outside the window. The strip still has it. */
export const tabDraggedOutOfWindowInjectionToken = getOptionalTokenOfHosts<
  () => (options: { readonly tab: TabToLookUp }) => Promise<unknown>
>("tab-dragged-out-of-window");

// Which tab a component is in

const TabContext = createContext<Readonly<Record<TabHostKind, TabProps>>>({});

/** Tells everything inside which tab it is in, by the host's own id of the tab. */
export const TabProvider = ({
  tabHostKind,
  tabHostId,
  tabId,
  children,
}: TabProps & { readonly tabHostKind: TabHostKind; readonly children?: ReactNode }) =>
  createElement(
    TabContext.Provider,
    { value: { ...use(TabContext), [tabHostKind]: { tabHostId, tabId } } },
    children,
  );

const useTab = (tabHostKind: TabHostKind): TabProps => {
  const tab = use(TabContext)[tabHostKind];

  if (!tab) {
    throw new Error(`Tried to use the tab of "${tabHostKind}" in a component that is in none.`);
  }

  return tab;
};

/** The host's own id of the tab that the component is in. */
export const useTabId = (tabHostKind: TabHostKind): string => useTab(tabHostKind).tabId;

/** The id of the host that the component's tab is in: of the cluster for a dock. */
export const useTabHostId = (tabHostKind: TabHostKind): string | undefined =>
  useTab(tabHostKind).tabHostId;

const TabIconSizeContext = createContext<TShirtSize>("m");

/** Sets the size of icons in the titles of tabs. */
export const TabIconSizeProvider = TabIconSizeContext.Provider;

export const useTabIconSize = (): TShirtSize => use(TabIconSizeContext);

/** Whether the feature or extension that shows a tab may still be on its way. To be called in an observer. */
export const useTabKindsAreLoading = (): boolean =>
  isWindowIncomplete(useInject(computedInjectManyInjectionToken));
