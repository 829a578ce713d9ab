/*
 * Provides the presentation of a main view tab for a window of its own, and keeps the set of tab
 * ids that are shown that way. It takes the presentation of the kind and replaces its Component
 * with a wrapper, leaving the rest as it is. The wrapper keeps the id in the set for as long as it
 * is mounted, and renders the siblings of the tab beside its content.
 */
import { computed, observable, runInAction } from "mobx";
import { type ComponentType, useLayoutEffect } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, provide } from "#core/container/injectable.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import {
  presentationOfTabInjectionToken,
  type TabPresentation,
  type TabProps,
} from "#workspace/tabs/contracts.ts";
import {
  mainViewTabHostKind,
  tabIdsShownOutsideMainViewInjectable,
  windowOfItsOwnGroupId,
} from "../contracts.ts";
import { toKeptTabInjectable } from "./main-view.ts";
import { presentationOfKindInjectable } from "./presentation.tsx";
import { TabSiblings } from "./siblings.tsx";

// Tabs that a window of their own shows

export const shownOutsideInjectable = provide(tabIdsShownOutsideMainViewInjectable, () =>
  observable.set<string>(),
);

const getComponentForOutside =
  (Component: ComponentType<TabProps>, kind: string): ComponentType<TabProps> =>
  (props) => {
    const shownOutside = useInject(tabIdsShownOutsideMainViewInjectable);
    // The props hold the id that the tab has within its kind. The set and the siblings go by the
    // main view's own id, which is derived from both.
    const { id } = useInject(toKeptTabInjectable)({ kind, ...props });

    useLayoutEffect(() => {
      // A layout effect runs before the browser paints, so the id is in the set by the time the
      // tab can be seen. If the id changes, the cleanup removes the old one first.
      runInAction(() => shownOutside.add(id));

      return () => runInAction(() => void shownOutside.delete(id));
    }, [id, shownOutside]);

    return (
      <>
        <Component {...props} />
        <TabSiblings tabId={id} groupId={windowOfItsOwnGroupId} />
      </>
    );
  };

export const presentationOfTabOfMainViewInjectable = getInjectable({
  id: "presentation-of-tab-of-main-view",
  injectionToken: presentationOfTabInjectionToken.for(mainViewTabHostKind),
  instantiate: (di) => {
    // The wrapper is a new component type each time it is made. Without this cache, a computed
    // that is evaluated again would make React remount the tab and lose its state.
    const forOutside = new WeakMap<TabPresentation, TabPresentation>();

    return ({ kind }) =>
      computed(() => {
        // Undefined while the feature of the kind is not there, and passed on as such.
        const presentation = di.inject(presentationOfKindInjectable, kind).get();

        return (
          presentation &&
          getOrInsertWith(forOutside, presentation, () => ({
            ...presentation,
            Component: getComponentForOutside(presentation.Component, kind),
          }))
        );
      });
  },
});
