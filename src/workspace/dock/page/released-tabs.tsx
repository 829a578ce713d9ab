/*
 * Lets code outside a dock show and steer the tabs that the dock has released. Releasing and
 * closing go through `change` of the dock, while taking back finds the tab in the released list
 * and opens it in the dock again. The list waits for the dock to be loaded, and finding and taking
 * back wait for the list in turn. Title and content render through the same lookup of
 * presentations by kind that serves the dock.
 */
import { computed } from "mobx";
import { observer } from "mobx-react";
import { getInjectableComponent2 } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, getKeyedSingletonLifecycle, provide } from "#core/container/injectable.ts";
import { forgetReleasedTabInjectionToken, TabProvider } from "#workspace/tabs/contracts.ts";
import {
  closeReleasedTabInjectionToken,
  type DockTab,
  type DockTabProps,
  dockTabHostKind,
  findReleasedTabInjectionToken,
  forgetKindTabOfDockInjectionToken,
  kindTabOfDockTab,
  ReleasedDockTabContent,
  ReleasedDockTabTitle,
  releasedTabsInjectionToken,
  releaseTabInjectionToken,
  takeBackTabInjectionToken,
} from "../contracts.ts";
import { getAllTabs, releaseTab, removeReleasedTab } from "../dock-state.ts";
import { dockInjectable } from "./docks.ts";
import { dockTabPresentationInjectable } from "./presentation.tsx";

const lifecycle = getKeyedSingletonLifecycle<string>();
/**
 * One shared array, so that the computed below gives the same reference while nothing is released,
 * and its observers are not told of a change.
 */
const none: readonly DockTab[] = [];

export const releaseDockTabInjectable = getInjectable({
  id: "release-dock-tab",
  injectionToken: releaseTabInjectionToken,
  lifecycle,
  instantiate: async (di, dockId: string) => {
    const { change } = di.inject(dockInjectable, dockId);

    return (tabId: string) => change((dock) => releaseTab(dock, tabId));
  },
});

export const releasedDockTabsInjectable = getInjectable({
  id: "released-dock-tabs",
  injectionToken: releasedTabsInjectionToken,
  lifecycle,
  instantiate: async (di, dockId: string) => {
    const { isLoaded, state } = di.inject(dockInjectable, dockId);
    // Without this wait, a caller could read the list before the dock is loaded, and take a
    // released tab for an unknown one.
    await isLoaded();

    return computed(() => state.get().releasedTabs ?? none);
  },
});

export const findReleasedDockTabInjectable = getInjectable({
  id: "find-released-dock-tab",
  injectionToken: findReleasedTabInjectionToken,
  lifecycle,
  instantiate: async (di, dockId: string) => {
    const tabs = await di.inject(releasedTabsInjectionToken, dockId);

    // The list is read at each call, so a function that is held for long also finds tabs released
    // later.
    return (tabId: string) => tabs.get().find(({ id }) => id === tabId);
  },
});

export const takeBackDockTabInjectable = getInjectable({
  id: "take-back-dock-tab",
  injectionToken: takeBackTabInjectionToken,
  lifecycle,
  instantiate: async (di, dockId: string) => {
    const find = await di.inject(findReleasedTabInjectionToken, dockId);

    return async (tabId: string) => {
      const tab = find(tabId);
      // An id that is not among the released tabs gives undefined here, and then nothing is
      // opened.
      await (tab && di.inject(dockInjectable, dockId).open(tab));
    };
  },
});

export const closeReleasedDockTabInjectable = getInjectable({
  id: "close-released-dock-tab",
  injectionToken: closeReleasedTabInjectionToken,
  lifecycle,
  instantiate: async (di, dockId: string) => {
    const { change } = di.inject(dockInjectable, dockId);

    return (tabId: string) => change((dock) => removeReleasedTab(dock, tabId));
  },
});

export const forgetKindTabOfDockInjectable = provide(forgetKindTabOfDockInjectionToken, (di) =>
  di.inject(forgetReleasedTabInjectionToken.for(dockTabHostKind)),
);

/** Renders a part of what the dock would show for a tab. */
const PartOfDockTab = observer(
  ({ dockId, tabId, part }: DockTabProps & { readonly part: "Component" | "Title" }) => {
    const tab = getAllTabs(useInject(dockInjectable, dockId).state.get()).find(
      ({ id }) => id === tabId,
    );

    return tab && <PartOfTab dockId={dockId} tab={tab} part={part} />;
  },
);

/**
 * A component of its own, since `useInject` needs the kind of a tab that was found. Called after a
 * condition in `PartOfDockTab`, it would break React's rule that hooks run in the same order at
 * each render.
 */
const PartOfTab = observer(
  ({
    dockId,
    tab,
    part,
  }: {
    readonly dockId: string;
    readonly tab: DockTab;
    readonly part: "Component" | "Title";
  }) => {
    // Two ids are in use from here on: `tab.id`, by which the dock knows the tab, goes to the
    // provider, and `address.tabId` goes to the presentation. They are not to be swapped.
    const address = kindTabOfDockTab(dockId, tab);
    const Part = useInject(dockTabPresentationInjectable, address.kind).get()?.[part];

    return (
      Part && (
        <TabProvider tabHostKind={dockTabHostKind} tabHostId={dockId} tabId={tab.id}>
          <Part tabHostId={dockId} tabId={address.tabId} />
        </TabProvider>
      )
    );
  },
);

export const releasedDockTabTitleInjectable = getInjectableComponent2({
  id: "released-dock-tab-title-component",
  injectionToken: ReleasedDockTabTitle,
  Component: (props: DockTabProps) => <PartOfDockTab {...props} part="Title" />,
});

export const releasedDockTabContentInjectable = getInjectableComponent2({
  id: "released-dock-tab-content-component",
  injectionToken: ReleasedDockTabContent,
  Component: (props: DockTabProps) => <PartOfDockTab {...props} part="Component" />,
});
