/*
 * Works out how a tab is rendered from the id of its kind. An older type is looked up among the
 * main view items and adapted to the form of a presentation, while other kinds have a presentation
 * registered for the main view as their host. Both ways give a computed, so whoever renders the
 * tab follows when its feature comes or goes.
 */
import { computed, type IComputedValue } from "mobx";
import { observer } from "mobx-react";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { computedInjectMaybeInjectionToken } from "#core/container/reactive/computed-inject-maybe.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { CutText } from "#ui/components/texts/cut-text.tsx";
import { Div } from "#ui/elements/elements.ts";
import {
  parseTabKindId,
  type TabPresentation,
  type TabProps,
  tabPresentationInjectionToken,
} from "#workspace/tabs/contracts.ts";
import {
  type MainViewItem,
  mainViewItemForInjectionToken,
  mainViewItemInjectionToken,
  mainViewTabHostKind,
  olderTabTypeOf,
} from "../contracts.ts";

export const mainViewItemForInjectable = getInjectable({
  id: "main-view-item-for",
  injectionToken: mainViewItemForInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, type) => {
    const items = di.inject(computedInjectManyInjectionToken)(mainViewItemInjectionToken);

    // If several items have the same type, the first one is taken.
    return computed(() => items.get().find((item) => item.type === type));
  },
});

/**
 * Each call creates new component types, and React remounts what it shows when the type changes.
 * Calls therefore go through the map below, which keeps one result per item.
 */
const getPresentationOfItem = (item: MainViewItem): TabPresentation => ({
  Component: ({ tabId }) => <item.content tabId={tabId} />,
  Title: observer(({ tabId }: TabProps) => {
    // An item's own Title replaces the icon and the label altogether.
    if (item.Title) {
      return <item.Title tabId={tabId} />;
    }

    // The fixed title steps in for null and undefined, but not for an empty string. As this runs
    // within an observer, a title read from observable state stays current.
    const label = item.getCurrentTitle?.(tabId) ?? item.title;

    return (
      <Div $flex={{ verticalAlign: "center", gap: "xs" }} $width={{ min: "zero" }} $tooltip={label}>
        {item.icon && <item.icon tabId={tabId} />}
        <CutText text={label} />
      </Div>
    );
  }),
});

/**
 * Keyed by the item itself, so the computed below gives the same components when it is evaluated
 * again. An entry can be collected along with its item.
 */
const presentationsOfItems = new WeakMap<MainViewItem, TabPresentation>();

/** The presentation of the tabs of a kind, or of an older type. Nothing while their feature is not there. */
export const presentationOfKindInjectable = getInjectable({
  id: "presentation-of-main-view-tab-kind",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, kindId): IComputedValue<TabPresentation | undefined> => {
    const olderType = olderTabTypeOf(kindId);

    if (olderType !== undefined) {
      const current = di.inject(mainViewItemForInjectable, olderType);

      // The item is looked up within the computed, not once beforehand, so that a later
      // registration is noticed.
      return computed(() => {
        const item = current.get();

        return (
          item && getOrInsertWith(presentationsOfItems, item, () => getPresentationOfItem(item))
        );
      });
    }

    // The id of a kind carries its scope ids too, and the token has to be narrowed by both to find
    // the right presentation.
    const { kind, scopeIds } = parseTabKindId(kindId);

    return di.inject(computedInjectMaybeInjectionToken)(
      tabPresentationInjectionToken.for(mainViewTabHostKind).for(kind).for(scopeIds),
    );
  },
});
