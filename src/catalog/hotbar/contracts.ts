import type { IComputedValue } from "mobx";
import type { ComponentType, ReactNode } from "react";
import { getInjectionTokenComponent2 } from "#core/container/components/injection-token-component.tsx";
import {
  getInjectionToken2,
  getServiceInjectionToken,
  type TypedSpecifier,
} from "#core/container/injection-token.ts";
import {
  getScopedKindId,
  getTokenOfKinds,
  parseScopedKindId,
  toKindName,
} from "#core/container/scoped-kinds.ts";
import { getRequestChannel } from "#core/messaging/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";
import { getDropDownMenuKind } from "#ui/components/drop-down-menu/contracts.ts";

// The bar of pinned shortcuts along the left edge of the application window. What its items are and do is up
// to their kinds, which are declared in `declaring/`.

/** The name of a kind. For the compiler it is also about the data that is kept with each item. */
export type HotbarItemKind<PersistedData = unknown> = TypedSpecifier<PersistedData, string>;

/** `export const bookmarkKind = getHotbarItemKind<{ url: string }>()("bookmark")` */
export const getHotbarItemKind =
  <PersistedData = undefined>() =>
  (specifier: string): HotbarItemKind<PersistedData> =>
    toKindName("hotbar item", specifier);

/** Names a kind to everybody, as it belongs to the scope that registers it. */
export const getHotbarItemKindId = getScopedKindId;
export const parseHotbarItemKindId = parseScopedKindId;

export type HotbarItem = {
  /** Unique only within its kind. */
  readonly id: string;
  /** With the scopes of the kind. */
  readonly kind: string;
};

export const isSameHotbarItem = (one: HotbarItem, other: HotbarItem): boolean =>
  one.kind === other.kind && one.id === other.id;

// What each kind offers, on a token for the kind and then for its scopes:
//
//     await di.inject(addToHotbarInjectionToken.for(bookmarkKind).for(di.scopeIds))()({ id, persistedData });

/** Rejects for an item that is in the hotbar. */
export const addToHotbarInjectionToken =
  getTokenOfKinds<
    () => (item: { readonly id: string; readonly persistedData: unknown }) => Promise<void>
  >("add-to-hotbar");

/** These are about the page of the hotbar that the user sees. */
export const isInHotbarInjectionToken =
  getTokenOfKinds<() => (id: string) => Promise<boolean>>("is-in-hotbar");

export const isInHotbarReactiveInjectionToken =
  getTokenOfKinds<() => (id: string) => IComputedValue<boolean>>("is-in-hotbar-reactive");

export const removeFromHotbarInjectionToken =
  getTokenOfKinds<() => (id: string) => Promise<void>>("remove-from-hotbar");

export const hotbarItemComponentInjectionToken = getTokenOfKinds<
  () => ComponentType<{ readonly item: HotbarItem }>
>("hotbar-item-component", "zero-or-one");

// The same for items whose kind is known only while the application runs

export const hasHotbarItemInjectionToken =
  getServiceInjectionToken<(item: HotbarItem) => Promise<boolean>>("has-hotbar-item");

export const hasHotbarItemReactiveInjectionToken = getServiceInjectionToken<
  (item: HotbarItem) => IComputedValue<boolean>
>("has-hotbar-item-reactive");

export type HotbarRefusal = "no-free-slots" | "unknown-kind";

/** Puts an item into the first free slot. The user is told when there is none. */
export const insertHotbarItemInjectionToken =
  getServiceInjectionToken<(item: HotbarItem) => Promise<Result<void, HotbarRefusal>>>(
    "insert-hotbar-item",
  );

export const ejectHotbarItemInjectionToken =
  getServiceInjectionToken<(item: HotbarItem) => Promise<void>>("eject-hotbar-item");

/** The data that a kind keeps about its items, by their ids. It stays when an item is removed. */
export type HotbarItemData = {
  readonly read: (id: string) => IComputedValue<{ readonly persistedData: unknown } | undefined>;
  readonly write: (id: string, persistedData: unknown) => Promise<void>;
};

export const hotbarItemPersistedDataInjectionToken = getInjectionToken2<
  (kindId: string) => HotbarItemData
>({ id: "hotbar-item-persisted-data", cardinality: "one" })();

/** Shows the user where the hotbar is. */
export const highlightHotbarInjectionToken =
  getServiceInjectionToken<() => void>("highlight-hotbar");

/** Shows the hotbar, or hides it. */
export const hotbarToggleChannel = getRequestChannel("hotbar-toggle");

/** The slot around an item. */
export const HotbarItemFrame = getInjectionTokenComponent2<{
  readonly item: HotbarItem;
  readonly children?: ReactNode;
}>({ id: "hotbar-item-frame" })();

/** Opened by a right click on an item. */
export const hotbarItemMenuKind = getDropDownMenuKind<HotbarItem>()("hotbar-item-menu");

export const hotbarItemMenuOrderNumbers = {
  forTheItemsOwnKind: 10,
  removeFromHotbar: 100,
  /** The first number after all rows of the application. */
  sectionEnd: 200,
} as const;
