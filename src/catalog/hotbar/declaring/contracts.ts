/*
 * Turns the declaration of a kind into the injectables that the hotbar and other features look up
 * by that kind. One bunch gives a kind its component and the operations to add, remove and check
 * items; the other adds a row to the menu of its items. The operations take a bare id, complete it
 * with the scoped id of the kind, and pass the resulting item to the general services, which know
 * items only by kind and id. Tokens and kind ids must be built from the same scopes, or an item
 * would be stored under a kind whose component can't be found.
 */
import { observer } from "mobx-react";
import { type ComponentType, createElement } from "react";
import type { ScopeIds } from "#core/container/alias.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import type { MaybeReactive } from "#core/utilities/reactive/reactive.ts";
import { getDropDownMenuItemsInjectableBunch } from "#ui/components/drop-down-menu/contracts.ts";
import {
  addToHotbarInjectionToken,
  ejectHotbarItemInjectionToken,
  getHotbarItemKindId,
  type HotbarItem,
  HotbarItemFrame,
  type HotbarItemKind,
  hasHotbarItemInjectionToken,
  hasHotbarItemReactiveInjectionToken,
  hotbarItemComponentInjectionToken,
  hotbarItemMenuKind,
  hotbarItemPersistedDataInjectionToken,
  insertHotbarItemInjectionToken,
  isInHotbarInjectionToken,
  isInHotbarReactiveInjectionToken,
  removeFromHotbarInjectionToken,
} from "../contracts.ts";

/**
 * Lets items of a kind be pinned to the hotbar:
 *
 *     export const bookmarksInHotbar = getHotbarItemKindInjectableBunch({
 *       kind: bookmarkKind,
 *       Component: ({ id, persistedData }) => <Button onClick={open(persistedData.url)}>{id}</Button>,
 *     });
 */
export const getHotbarItemKindInjectableBunch = <PersistedData>({
  kind,
  scopeIds: givenScopeIds,
  Component,
}: {
  readonly kind: HotbarItemKind<PersistedData>;
  /** Empty for a kind that everybody can reach. Otherwise it belongs to the scope that registers it. */
  readonly scopeIds?: ScopeIds;
  /** Draws an item, and decides what a click does. */
  readonly Component: ComponentType<{ readonly id: string; readonly persistedData: PersistedData }>;
}) => {
  const name: string = kind;
  // Given scopes win even when they are an empty array, since only undefined falls through to the
  // scopes of the registration. All tokens and ids in this bunch go through here, which keeps them
  // in step.
  const scopesOf = (registration: { readonly scopeIds: ScopeIds }) =>
    givenScopeIds ?? registration.scopeIds;

  // Reading the data inside the observer makes the item draw itself again when its data is
  // written. While there is none, the frame is rendered without children, so the item still has
  // its place, and Component never gets undefined data. The cast rests on the kind: what is read
  // under this kind id was written by its own addToHotbar.
  const Item = observer(({ item }: { readonly item: HotbarItem }) => {
    const data = useInject(hotbarItemPersistedDataInjectionToken, item.kind).read(item.id).get();

    return createElement(
      HotbarItemFrame,
      { item },
      data &&
        createElement(Component, {
          id: item.id,
          persistedData: data.persistedData as PersistedData,
        }),
    );
  });

  return getInjectableBunch({
    component: getInjectable2({
      id: `hotbar-item-component-${name}`,
      injectionToken: (registration) =>
        hotbarItemComponentInjectionToken.for(name).for(scopesOf(registration)),
      // Three levels: instantiate, the factory that the token promises, and the component. Item is
      // created once per bunch and not inside the factory, because React would remount the item if
      // the component's identity changed between renders.
      instantiate: () => () => Item,
    }),
    addToHotbar: getInjectable2({
      id: `add-to-hotbar-${name}`,
      injectionToken: (registration) =>
        addToHotbarInjectionToken.for(name).for(scopesOf(registration)),
      consumptions: [
        hasHotbarItemInjectionToken,
        hotbarItemPersistedDataInjectionToken,
        insertHotbarItemInjectionToken,
      ],
      instantiate: (di) => {
        // For the kind "bookmark" registered by the scope "bookmarks" this is
        // "bookmarks:bookmark". It is the form that items are stored with, and it goes into the
        // error below as well.
        const kindId = getHotbarItemKindId(name, scopesOf(di));

        return () =>
          async ({ id, persistedData }) => {
            const item = { id, kind: kindId };

            // Checked before anything is written, so a second attempt to add an item rejects
            // without replacing the data of the one already pinned.
            if (await di.inject(hasHotbarItemInjectionToken)()(item)) {
              throw new Error(
                `Tried to add hotbar item "${id}" of kind "${kindId}", but it is already in the hotbar.`,
              );
            }

            // Data first, then the item: once the item appears in a slot, Item finds something to
            // draw. Inserting reports a refusal as a result and not as an exception, so with no
            // free slot this promise still resolves.
            await di.inject(hotbarItemPersistedDataInjectionToken)(kindId).write(id, persistedData);
            await di.inject(insertHotbarItemInjectionToken)()(item);
          };
      },
    }),
    isInHotbar: getInjectable2({
      id: `is-in-hotbar-${name}`,
      injectionToken: (registration) =>
        isInHotbarInjectionToken.for(name).for(scopesOf(registration)),
      consumptions: [hasHotbarItemInjectionToken],
      // The kind id is worked out at the call, from the scopes of this registration, so callers
      // never have to know the full id.
      instantiate: (di) => () => (id) =>
        di.inject(hasHotbarItemInjectionToken)()({
          id,
          kind: getHotbarItemKindId(name, scopesOf(di)),
        }),
    }),
    isInHotbarReactive: getInjectable2({
      id: `is-in-hotbar-reactive-${name}`,
      injectionToken: (registration) =>
        isInHotbarReactiveInjectionToken.for(name).for(scopesOf(registration)),
      consumptions: [hasHotbarItemReactiveInjectionToken],
      instantiate: (di) => () => (id) =>
        di.inject(hasHotbarItemReactiveInjectionToken)()({
          id,
          kind: getHotbarItemKindId(name, scopesOf(di)),
        }),
    }),
    removeFromHotbar: getInjectable2({
      id: `remove-from-hotbar-${name}`,
      injectionToken: (registration) =>
        removeFromHotbarInjectionToken.for(name).for(scopesOf(registration)),
      consumptions: [ejectHotbarItemInjectionToken],
      instantiate: (di) => () => (id) =>
        di.inject(ejectHotbarItemInjectionToken)()({
          id,
          kind: getHotbarItemKindId(name, scopesOf(di)),
        }),
    }),
  });
};

/** Adds a row to the menu of the pinned items of a kind, which is of the same scope as the row. */
export const getHotbarItemMenuItemInjectableBunch = <PersistedData>({
  id,
  forItemsOfKind,
  orderNumber,
  isVisible,
  Component,
}: {
  readonly id: string;
  readonly forItemsOfKind: HotbarItemKind<PersistedData>;
  readonly orderNumber: number;
  readonly isVisible?: (item: HotbarItem) => MaybeReactive<boolean>;
  readonly Component: ComponentType<{ readonly data: HotbarItem }>;
}) =>
  getDropDownMenuItemsInjectableBunch({
    id,
    kind: hotbarItemMenuKind,
    // The scopes are those of the row's registration, so a feature gets rows for kinds of its own
    // scope. The menu is shared by all kinds, and hence each row compares the full kind id.
    instantiate: ({ scopeIds }) => {
      const kindId = getHotbarItemKindId(forItemsOfKind as string, scopeIds);

      // An empty array means no row for an item of another kind. Without isVisible, undefined is
      // passed on to the menu.
      return (item) =>
        item.kind === kindId
          ? {
              id,
              orderNumber,
              isVisible: isVisible?.(item),
              Component,
            }
          : [];
    },
  });
