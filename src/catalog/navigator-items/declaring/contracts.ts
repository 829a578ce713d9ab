/*
 * Turns the declaration of a kind of navigator items into a bunch of injectables, ready to be
 * registered. A kind with items of its own registers its source of items, its activation, opening
 * and row, while a kind backed by catalog entities registers how an entity maps to an item and its
 * ids. Both also register a shared set of functions that take the ids of an item, build a place
 * from them and hand it to the general functions for places. Kind ids are derived from a name and
 * scopes by one function, so declarations, places and menu rows agree as long as they use the same
 * scopes.
 */
import type { IComputedValue } from "mobx";
import type { ComponentType } from "react";
import type { ScopeIds } from "#core/container/alias.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import type { AnyToken } from "#core/container/injection-token.ts";
import { getInjectableForInstantiable, type Instantiable } from "#core/container/instantiable.ts";
import type { MaybeReactive } from "#core/utilities/reactive/reactive.ts";
import { isFunction } from "#core/utilities/values/guards.ts";
import type { Entity } from "#kube/entities/contracts.ts";
import { getDropDownMenuItemsInjectableBunch } from "#ui/components/drop-down-menu/contracts.ts";
import {
  ancestorOfNavigatorPlaceInjectionToken,
  ancestryOfNavigatorPlaceInjectionToken,
  drillDownToNavigatorItemInjectionToken,
  drillDownToNavigatorPlaceInjectionToken,
  getNavigatorItemKindId,
  itemOfNavigatorPlaceInjectionToken,
  type LegacyNavigatorItemKind,
  legacyNavigatorItemKindInjectionToken,
  type NavigatorItem,
  type NavigatorItemKind,
  type NavigatorItemKindDeclaration,
  type NavigatorItemOfKind,
  type NavigatorItemProps,
  type NavigatorPlace,
  navigateToNavigatorItemInjectionToken,
  navigatorItemActivationInjectionToken,
  navigatorItemAncestorInjectionToken,
  navigatorItemAncestryInjectionToken,
  navigatorItemComponentInjectionToken,
  navigatorItemDropDownMenuKind,
  navigatorItemHasChildrenReactiveInjectionToken,
  navigatorItemInjectionToken,
  navigatorItemIsOpenReactiveInjectionToken,
  navigatorItemKindInjectionToken,
  navigatorItemOpeningInjectionToken,
  navigatorItemsInjectionToken,
  navigatorPlaceHasChildrenReactiveInjectionToken,
  navigatorPlaceIsOpenReactiveInjectionToken,
  revealNavigatorPlaceInjectionToken,
} from "../contracts.ts";

type Ids = readonly string[];
/**
 * Ids are plain strings here. The tuples of a particular kind are cast to this shape when they go
 * under tokens that are looked up by the name of the kind.
 */
type Activate = (...ids: Ids) => unknown;

/** The activation of items that a click only selects, or opens and closes. */
export const noNavigatorItemActivation: Instantiable<() => Activate> = {
  // Three functions deep: the first takes the container, the second is the factory that an
  // injection calls, and the third takes the ids of an item and does nothing.
  instantiate: () => () => () => {},
};

/**
 * Hangs items of a kind below those of another:
 *
 *     export const notesInNavigator = getNavigatorItemKindInjectableBunch2({
 *       kind: noteKind,
 *       parentKind: clusterNavigatorItemKind,
 *       description: "A note that the user keeps about a cluster.",
 *       items: {
 *         consumptions: [notesInjectionToken],
 *         instantiate: (di) => async (clusterId) => di.inject(notesInjectionToken)(clusterId),
 *       },
 *       activate: noNavigatorItemActivation,
 *       Component: NoteRow,
 *     });
 */
export const getNavigatorItemKindInjectableBunch2 = <
  Item extends NavigatorItem,
  ItemIds extends Ids,
  ParentItem extends NavigatorItem,
  ParentIds extends Ids,
>({
  kind,
  parentKind,
  description,
  items,
  activate,
  opening = noNavigatorItemActivation,
  Component,
}: {
  readonly kind: NavigatorItemKind<Item, ItemIds>;
  readonly parentKind: NavigatorItemKind<ParentItem, ParentIds>;
  readonly description: string;
  /**
   * NoInfer leaves it to parentKind to settle ParentIds, so a source with other parameters is a
   * type error here. The promise settles once for a parent; later changes to the list come through
   * the computed value.
   */
  readonly items: Instantiable<
    (...parentIds: NoInfer<ParentIds>) => Promise<IComputedValue<readonly Item[]>>
  >;
  /** Called when the user clicks an item. */
  readonly activate: Instantiable<() => (...ids: NoInfer<ItemIds>) => unknown>;
  /** Called before the children of an item show. */
  readonly opening?: Instantiable<() => (...ids: NoInfer<ItemIds>) => unknown>;
  /** The row of an item. */
  readonly Component: ComponentType<NavigatorItemProps<Item, ParentItem>>;
}) => {
  // Sheds the item and id types that the kind carries, as the tokens below are told apart by a
  // plain string.
  const name: string = kind;
  // The declared parts become injectables of their own, and the ones under public tokens delegate
  // to these.
  const itemSource = getInjectableForInstantiable(`navigator-items-${name}-source`, items);
  const activationSource = getInjectableForInstantiable(
    `navigator-item-activation-${name}-source`,
    activate,
  );
  // The default takes any strings and a given opening takes the tuple of the kind. The cast brings
  // both to one type.
  const openingSource = getInjectableForInstantiable(
    `navigator-item-opening-${name}-source`,
    opening as typeof activate,
  );

  return getInjectableBunch({
    _private: getInjectableBunch({ itemSource, activationSource, openingSource }),
    items: getInjectable2({
      id: `navigator-items-${name}`,
      // Narrowed by name and then by the scopes of the registration, so one name registered in two
      // scopes ends up under two tokens.
      injectionToken: ({ scopeIds }) => navigatorItemsInjectionToken.for(name).for(scopeIds),
      // Inside an injectable, inject gives a factory, which is passed on here uncalled. The cast
      // drops the item type, so the match between a kind and its items rests on the parameter
      // types above.
      instantiate: (di) => di.inject(itemSource) as never,
    }),
    activation: getInjectable2({
      id: `navigator-item-activation-${name}`,
      transient: true,
      injectionToken: ({ scopeIds }) =>
        navigatorItemActivationInjectionToken.for(name).for(scopeIds),
      // Injects the source when the factory is called, not when this injectable is instantiated.
      // The extra call at the end turns the source's factory into the activation itself.
      instantiate: (di) => () => di.inject(activationSource)() as Activate,
    }),
    opening: getInjectable2({
      id: `navigator-item-opening-${name}`,
      transient: true,
      injectionToken: ({ scopeIds }) => navigatorItemOpeningInjectionToken.for(name).for(scopeIds),
      instantiate: (di) => () => di.inject(openingSource)() as Activate,
    }),
    component: getInjectable2({
      id: `navigator-item-component-${name}`,
      injectionToken: ({ scopeIds }) =>
        navigatorItemComponentInjectionToken.for(name).for(scopeIds),
      // The second arrow is the factory. Without it the component would itself be called as the
      // factory, instead of being handed to whoever draws the row.
      instantiate: () => () => Component as ComponentType<NavigatorItemProps<never, never>>,
    }),
    kind: getInjectable2({
      id: `navigator-item-kind-${name}`,
      injectionToken: navigatorItemKindInjectionToken,
      // The parent is given as declared, without scopes, whereas kindId is built from the name and
      // the scopes of the registration. Two registrations of one name can therefore differ in
      // kindId and still name the same parent.
      instantiate:
        ({ scopeIds }) =>
        (): NavigatorItemKindDeclaration => ({
          kind: name,
          kindId: getNavigatorItemKindId(name, scopeIds),
          description,
          parentKind: parentKind as string,
          scopeIds,
        }),
    }),
    state: getNavigatorItemKindStateInjectableBunch({ kind: name }),
  });
};

/** How others reach the items of a kind by their ids. */
export const getNavigatorItemKindStateInjectableBunch = ({
  kind,
  scopeIds: fixedScopeIds,
}: {
  readonly kind: string;
  /** Those of the registration unless given. */
  readonly scopeIds?: ScopeIds;
}) => {
  // An empty list counts as given, because ?? falls through on null and undefined alone.
  // Entity-backed kinds pass [], and so get tokens and places without scopes even when the
  // registration has some.
  const scopesOf = ({ scopeIds }: { readonly scopeIds: ScopeIds }) => fixedScopeIds ?? scopeIds;

  // The container itself is passed as the registration, for its scopeIds. The kind of a place is
  // the kind id and not the bare name, and it must come from the same scopes as the token, or the
  // lookup would ask for another kind.
  const getPlace = (registration: { readonly scopeIds: ScopeIds }, ids: Ids): NavigatorPlace => ({
    kind: getNavigatorItemKindId(kind, scopesOf(registration)),
    ids,
  });

  return getInjectableBunch({
    item: getInjectable2({
      id: `navigator-item-${kind}`,
      injectionToken: (context) => navigatorItemInjectionToken.for(kind).for(scopesOf(context)),
      consumptions: [itemOfNavigatorPlaceInjectionToken],
      instantiate: (di) => () => {
        const getItem = di.inject(itemOfNavigatorPlaceInjectionToken)();

        // The general function is fetched once per injection, and the place is built anew on each
        // call.
        return (...ids) => getItem(getPlace(di, ids));
      },
    }),
    isOpen: getInjectable2({
      id: `navigator-item-is-open-reactive-${kind}`,
      injectionToken: (context) =>
        navigatorItemIsOpenReactiveInjectionToken.for(kind).for(scopesOf(context)),
      consumptions: [navigatorPlaceIsOpenReactiveInjectionToken],
      instantiate: (di) => () => {
        const isOpen = di.inject(navigatorPlaceIsOpenReactiveInjectionToken)();

        // Passes on the reactive value, not a boolean, so the caller reads it with get() where the
        // change should be tracked.
        return (...ids) => isOpen(getPlace(di, ids));
      },
    }),
    hasChildren: getInjectable2({
      id: `navigator-item-has-children-reactive-${kind}`,
      injectionToken: (context) =>
        navigatorItemHasChildrenReactiveInjectionToken.for(kind).for(scopesOf(context)),
      consumptions: [navigatorPlaceHasChildrenReactiveInjectionToken],
      instantiate: (di) => () => {
        const hasChildren = di.inject(navigatorPlaceHasChildrenReactiveInjectionToken)();

        return (...ids) => hasChildren(getPlace(di, ids));
      },
    }),
    ancestry: getInjectable2({
      id: `navigator-item-ancestry-${kind}`,
      injectionToken: (context) =>
        navigatorItemAncestryInjectionToken.for(kind).for(scopesOf(context)),
      consumptions: [ancestryOfNavigatorPlaceInjectionToken],
      instantiate: (di) => () => {
        const getAncestry = di.inject(ancestryOfNavigatorPlaceInjectionToken)();

        return (...ids) => getAncestry(getPlace(di, ids));
      },
    }),
    ancestor: getInjectable2({
      id: `navigator-item-ancestor-${kind}`,
      injectionToken: (context) =>
        navigatorItemAncestorInjectionToken.for(kind).for(scopesOf(context)),
      consumptions: [ancestorOfNavigatorPlaceInjectionToken],
      instantiate: (di) => () => {
        const getAncestor = di.inject(ancestorOfNavigatorPlaceInjectionToken)();

        // The ids belong to the descendant, and its kind comes in as a finished kind id, so it is
        // not derived again. The kind of this bunch is the ancestor to look for. Its place is
        // built with empty ids because nothing but the kind is read from it.
        return (descendantKindId, ...ids) =>
          getAncestor({ kind: descendantKindId, ids }, getPlace(di, []).kind);
      },
    }),
    navigateTo: getInjectable2({
      id: `navigate-to-navigator-item-${kind}`,
      transient: true,
      injectionToken: (context) =>
        navigateToNavigatorItemInjectionToken.for(kind).for(scopesOf(context)),
      consumptions: [revealNavigatorPlaceInjectionToken],
      instantiate: (di) => () => {
        const reveal = di.inject(revealNavigatorPlaceInjectionToken)();

        // Navigating comes down to revealing: the place goes to the reveal function, with no
        // request to activate the item.
        return (...ids) => reveal(getPlace(di, ids));
      },
    }),
    drillDown: getInjectable2({
      id: `drill-down-to-navigator-item-${kind}`,
      transient: true,
      injectionToken: (context) =>
        drillDownToNavigatorItemInjectionToken.for(kind).for(scopesOf(context)),
      consumptions: [drillDownToNavigatorPlaceInjectionToken],
      instantiate: (di) => () => {
        const drillDown = di.inject(drillDownToNavigatorPlaceInjectionToken)();

        return (...ids) => drillDown(getPlace(di, ids));
      },
    }),
  });
};

/** Lets entities of the catalog be reached as items, and others hang items below them. */
export const getLegacyNavigatorItemKindInjectableBunch = <
  Item extends NavigatorItem,
  ItemIds extends Ids,
>({
  kind,
  description,
  exportedAs,
  entityKinds,
  toItem = ({ metadata: { id, name } }) => ({ id, name }) as Item,
  toIds,
  childrenShown,
  open,
  needsOpening,
  foundUnder,
}: {
  readonly kind: NavigatorItemKind<Item, ItemIds>;
  readonly description: string;
  readonly exportedAs?: NavigatorItemKindDeclaration["exportedAs"];
  readonly entityKinds: readonly string[];
  /** The id and the name of the entity, unless given. */
  readonly toItem?: (entity: Entity) => Item;
  /**
   * The order must be that of the kind's id tuple, since the functions below receive these ids
   * spread as arguments.
   */
  readonly toIds: (entity: Entity) => ItemIds;
  readonly childrenShown?: Instantiable<() => (...ids: ItemIds) => IComputedValue<boolean>>;
  readonly open?: Instantiable<() => (...ids: ItemIds) => Promise<unknown>>;
  /**
   * Asked with the entity itself, unlike its neighbours, which get the ids.
   */
  readonly needsOpening?: Instantiable<() => (entity: Entity) => boolean>;
  readonly foundUnder?: Instantiable<() => (...ids: ItemIds) => NavigatorPlace>;
}) => {
  const name: string = kind;
  // Computed without scopes, and so must be the state bunch at the end, or places would carry
  // another kind id than the declaration.
  const kindId = getNavigatorItemKindId(name, []);
  // Stays undefined when nothing is given, in which case the spread below adds no private bunch.
  const childrenShownInjectable =
    childrenShown &&
    getInjectableForInstantiable(
      `legacy-navigator-item-kind-${name}-children-shown`,
      childrenShown,
    );

  // These three are instantiated with the container of legacyKind instead of becoming injectables,
  // so what they consume has to be declared there. If open lists two tokens and the others are not
  // given, the result is those two.
  const consumptions: readonly AnyToken[] = [open, needsOpening, foundUnder].flatMap(
    (instantiable) => instantiable?.consumptions ?? [],
  );

  return getInjectableBunch({
    ...(childrenShownInjectable && {
      _private: getInjectableBunch({ childrenShown: childrenShownInjectable }),
    }),
    legacyKind: getInjectable2({
      id: `legacy-navigator-item-kind-${name}`,
      injectionToken: legacyNavigatorItemKindInjectionToken,
      consumptions,
      // An optional part that is absent ends its whole chain at ?., including the final call, and
      // comes out as undefined. Those given are called twice, with the container and then as a
      // factory, which leaves the function that takes ids or an entity.
      instantiate: (di) => () =>
        ({
          kind: name,
          kindId,
          entityKinds,
          toItem,
          toIds,
          childrenShown: childrenShownInjectable && di.inject(childrenShownInjectable)(),
          open: open?.instantiate(di)(),
          needsOpening: needsOpening?.instantiate(di)(),
          foundUnder: foundUnder?.instantiate(di)(),
        }) as LegacyNavigatorItemKind,
    }),
    kind: getInjectable2({
      id: `navigator-item-kind-${name}`,
      injectionToken: navigatorItemKindInjectionToken,
      instantiate: () => (): NavigatorItemKindDeclaration => ({
        kind: name,
        kindId,
        description,
        scopeIds: [],
        exportedAs,
      }),
    }),
    state: getNavigatorItemKindStateInjectableBunch({ kind: name, scopeIds: [] }),
  });
};

/** Adds a row to the menu of the items of a kind, of the application or of the same extension. */
export const getNavigatorItemMenuItemInjectableBunch = ({
  id,
  forItemsOfKind,
  orderNumber,
  isVisible,
  Component,
}: {
  readonly id: string;
  readonly forItemsOfKind: NavigatorItemKind;
  readonly orderNumber: number;
  /**
   * A function is called with each item to decide for it; anything else is used as it is for all
   * items of the kind.
   */
  readonly isVisible?:
    | MaybeReactive<boolean>
    | ((item: NavigatorItemOfKind) => MaybeReactive<boolean>);
  readonly Component: ComponentType<{ readonly data: NavigatorItemOfKind }>;
}) =>
  getDropDownMenuItemsInjectableBunch({
    id,
    kind: navigatorItemDropDownMenuKind,
    instantiate: ({ scopeIds }) => {
      // Covers the kind in the scopes of this registration and the one without scopes. Registered
      // in scopes ["a"] for "note", the row goes to the "note" of "a" and to that of the
      // application, but not to a "note" declared in ["b"]. Without scopes both ids are the same.
      const kindIds = [scopeIds, []].map((scopes) =>
        getNavigatorItemKindId(forItemsOfKind, scopes),
      );

      // Runs per item. The empty list adds no row to the menus of other kinds.
      return (item) =>
        kindIds.includes(item.kind)
          ? {
              id,
              orderNumber,
              isVisible: isFunction(isVisible) ? isVisible(item) : isVisible,
              Component,
            }
          : [];
    },
  });
