import type { IComputedValue } from "mobx";
import type { ComponentType } from "react";
import type { Factory, ScopeIds } from "#core/container/alias.ts";
import {
  getInjectionToken2,
  getServiceInjectionToken,
  type TypedSpecifier,
} from "#core/container/injection-token.ts";
import {
  getScopedKindId,
  getTokenOfKinds,
  parseScopedKindId,
} from "#core/container/scoped-kinds.ts";
import type { MaybeReactive } from "#core/utilities/reactive/reactive.ts";
import type { Entity } from "#kube/entities/contracts.ts";
import { getDropDownMenuKind } from "#ui/components/drop-down-menu/contracts.ts";

// The rows of the navigator, named by what they are: whoever knows the kind and the ids of an item reaches
// it, wherever it is in the tree. Kinds are declared in `declaring/`.

export type NavigatorItem = {
  /** Unique among the items that its kind gives to one parent. */
  readonly id: string;
  readonly name: string;
  readonly isVisible?: MaybeReactive<boolean>;
  readonly isHidden?: MaybeReactive<boolean>;
};

type Ids = readonly string[];

/** The name of a kind. For the compiler it is also about its items and their ids. */
export type NavigatorItemKind<
  Item extends NavigatorItem = NavigatorItem,
  ItemIds extends Ids = Ids,
> = TypedSpecifier<{ readonly item: Item; readonly ids: ItemIds }, string>;

/** `export const noteKind = getNavigatorItemKind<Note, [clusterId: string, noteId: string]>()("note")` */
export const getNavigatorItemKind =
  <Item extends NavigatorItem = NavigatorItem, ItemIds extends Ids = Ids>() =>
  (name: string): NavigatorItemKind<Item, ItemIds> =>
    name;

/** Names a kind to everybody, as it belongs to the scope that registers it. */
export const getNavigatorItemKindId = getScopedKindId;
export const parseNavigatorItemKindId = parseScopedKindId;

/** Names one item to everybody. */
export type NavigatorPlace = {
  /** With the scopes of the kind. */
  readonly kind: string;
  /** The ids of what is above it, and then its own. */
  readonly ids: Ids;
};

/** The uid of a place in the navigator, under which it is kept what users have open. */
export const getNavigatorNodeUid = ({ kind, ids }: NavigatorPlace): string =>
  JSON.stringify([kind, ...ids]);

/** The props of the row of an item. */
export type NavigatorItemProps<
  Item extends NavigatorItem = NavigatorItem,
  ParentItem extends NavigatorItem = NavigatorItem,
> = NavigatorPlace & { readonly item: Item; readonly parentItem: ParentItem };

export type NavigatorItemKindDeclaration = {
  readonly kind: NavigatorItemKind;
  readonly kindId: string;
  /** Tells developers of extensions what the items are. */
  readonly description: string;
  readonly parentKind?: NavigatorItemKind | undefined;
  readonly scopeIds: ScopeIds;
  readonly exportedAs?: { readonly packageName: string; readonly exportName: string } | undefined;
};

export const navigatorItemKindInjectionToken = getInjectionToken2<
  () => NavigatorItemKindDeclaration
>({ id: "navigator-item-kind", cardinality: "zero-or-many" })();

/** A kind whose items are entities of the catalog. */
export type LegacyNavigatorItemKind = {
  readonly kind: NavigatorItemKind;
  readonly kindId: string;
  readonly entityKinds: readonly string[];
  readonly toItem: (entity: Entity) => NavigatorItem;
  readonly toIds: (entity: Entity) => Ids;
  /** Whether the children of an item show. */
  readonly childrenShown?: ((...ids: Ids) => IComputedValue<boolean>) | undefined;
  /** What it takes for them to show. */
  readonly open?: ((...ids: Ids) => Promise<unknown>) | undefined;
  readonly needsOpening?: ((entity: Entity) => boolean) | undefined;
  /** Where an item is searched for. */
  readonly foundUnder?: ((...ids: Ids) => NavigatorPlace) | undefined;
};

export const legacyNavigatorItemKindInjectionToken = getInjectionToken2<
  () => LegacyNavigatorItemKind
>({ id: "legacy-navigator-item-kind", cardinality: "zero-or-many" })();

// What each kind offers, on a token for the kind and then for its scopes:
//
//     const showNote = di.inject(navigateToNavigatorItemInjectionToken.for(noteKind).for(di.scopeIds))();
//     await showNote(clusterId, noteId);

const getTokenOfItems = <F extends Factory>(id: string) => getTokenOfKinds<F>(id, "zero-or-one");

/** The items under a parent, by its ids. */
export const navigatorItemsInjectionToken =
  getTokenOfItems<(...parentIds: Ids) => Promise<IComputedValue<readonly NavigatorItem[]>>>(
    "navigator-items",
  );

/** The work of a click on an item, besides opening it. */
export const navigatorItemActivationInjectionToken = getTokenOfItems<
  () => (...ids: Ids) => unknown
>("navigator-item-activation");

/** Called before the children of an item show. */
export const navigatorItemOpeningInjectionToken =
  getTokenOfItems<() => (...ids: Ids) => unknown>("navigator-item-opening");

export const navigatorItemComponentInjectionToken = getTokenOfItems<
  () => ComponentType<NavigatorItemProps<never, never>>
>("navigator-item-component");

export const navigatorItemInjectionToken =
  getTokenOfItems<() => (...ids: Ids) => NavigatorItem | undefined>("navigator-item");

export const navigatorItemIsOpenReactiveInjectionToken = getTokenOfItems<
  () => (...ids: Ids) => IComputedValue<boolean>
>("navigator-item-is-open-reactive");

export const navigatorItemHasChildrenReactiveInjectionToken = getTokenOfItems<
  () => (...ids: Ids) => IComputedValue<boolean>
>("navigator-item-has-children-reactive");

export const navigatorItemAncestryInjectionToken =
  getTokenOfItems<() => (...ids: Ids) => readonly NavigatorPlace[]>("navigator-item-ancestry");

/** The item of this kind above another one, which is given by its kind and ids. */
export const navigatorItemAncestorInjectionToken =
  getTokenOfItems<() => (kindId: string, ...ids: Ids) => NavigatorItem | undefined>(
    "navigator-item-ancestor",
  );

/** Shows an item and selects it. Rejects if there is none. */
export const navigateToNavigatorItemInjectionToken = getTokenOfItems<
  () => (...ids: Ids) => Promise<void>
>("navigate-to-navigator-item");

export const drillDownToNavigatorItemInjectionToken = getTokenOfItems<
  () => (...ids: Ids) => Promise<void>
>("drill-down-to-navigator-item");

// The same for a kind that is known only while the application runs. The navigator does it.

const getPlaceToken = <Outcome>(id: string) =>
  getServiceInjectionToken<(place: NavigatorPlace) => Outcome>(id);

/** Where an entity of the catalog stands, be it an item or not. */
export const placeOfEntityInjectionToken =
  getServiceInjectionToken<(entity: Entity) => NavigatorPlace>("get-navigator-place");

export const itemOfNavigatorPlaceInjectionToken = getPlaceToken<NavigatorItem | undefined>(
  "item-of-navigator-place",
);

export const navigatorPlaceIsOpenReactiveInjectionToken = getPlaceToken<IComputedValue<boolean>>(
  "navigator-place-is-open-reactive",
);

export const navigatorPlaceHasChildrenReactiveInjectionToken = getPlaceToken<
  IComputedValue<boolean>
>("navigator-place-has-children-reactive");

/** The places above it, the nearest first. */
export const ancestryOfNavigatorPlaceInjectionToken = getPlaceToken<readonly NavigatorPlace[]>(
  "ancestry-of-navigator-place",
);

export const ancestorOfNavigatorPlaceInjectionToken = getServiceInjectionToken<
  (place: NavigatorPlace, ancestorKindId: string) => NavigatorItem | undefined
>("ancestor-of-navigator-place");

/** Opens what holds the place, shows it and selects it. */
export const revealNavigatorPlaceInjectionToken =
  getServiceInjectionToken<(place: NavigatorPlace, signal?: AbortSignal) => Promise<void>>(
    "reveal-navigator-place",
  );

export const drillDownToNavigatorPlaceInjectionToken = getPlaceToken<Promise<void>>(
  "drill-down-to-navigator-place",
);

/**
 * As `reveal`. With `activate` it also opens the page that the item stands for, and with `takesFocus` the keyboard
 * goes there, wherever the user was.
 */
export const navigateToNavigatorPlaceInjectionToken = getServiceInjectionToken<
  (
    place: NavigatorPlace & { readonly activate?: boolean; readonly takesFocus?: boolean },
  ) => Promise<void>
>("navigate-to-navigator-place");

// The menu of an item

export type NavigatorItemOfKind = NavigatorPlace & {
  readonly name: string;
  /** For a row that stands for an entity of the catalog. */
  readonly entity?: Entity;
};

/** Opened by a right click on an item. */
export const navigatorItemDropDownMenuKind =
  getDropDownMenuKind<NavigatorItemOfKind>()("navigator-item-menu");

export const navigatorItemDropDownMenuOrderNumbers = {
  item: 10,
  clusterSettings: 100,
  appearance: 110,
  /** The first number after all rows of the application. */
  sectionEnd: 200,
} as const;
