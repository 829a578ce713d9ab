import {
  type ComponentType,
  createContext,
  type JSXElementConstructor,
  type ReactNode,
  type RefCallback,
  use,
} from "react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectionTokenComponent2 } from "#core/container/components/injection-token-component.tsx";
import { getInjectable2 } from "#core/container/injectable.ts";
import {
  type AnyToken,
  getInjectionToken2,
  getServiceInjectionToken,
  getTypedSpecifier,
  type TypedSpecifier,
} from "#core/container/injection-token.ts";
import type { Instantiable } from "#core/container/instantiable.ts";
import type { MaybeReactive } from "#core/utilities/reactive/reactive.ts";
import { expectDefined } from "#core/utilities/values/defined.ts";
import { isFunction } from "#core/utilities/values/guards.ts";
import type { AnchoredAt, Point, PositionArea } from "#ui/elements/anchored-at.ts";
import type { TShirtSize } from "#ui/elements/scale.ts";

// A menu has no rows of its own: each is contributed to its kind, by whoever knows that.

/** The identity of a menu, about the data that its items are given. */
export type DropDownMenuKind<Data = undefined> = TypedSpecifier<Data, string>;

/** `export const hotbarItemMenuKind = getDropDownMenuKind<HotbarItem>()("hotbar-item-menu")` */
export const getDropDownMenuKind =
  <Data = undefined>() =>
  (id: string): DropDownMenuKind<Data> =>
    getTypedSpecifier<Data>()(id);

/** A row of a menu. */
export type DropDownMenuItem<Data = undefined> = {
  /** Unique within the kind. */
  readonly id: string;
  readonly orderNumber?: number | undefined;
  readonly isVisible?: MaybeReactive<boolean> | undefined;
} & (
  | { readonly Component: ComponentType<{ readonly data: Data }>; readonly componentProps?: never }
  | {
      readonly Component: JSXElementConstructor<never>;
      /** Given to the component beside the menu's data. */
      readonly componentProps: object;
    }
);

type Items<Data> = MaybeReactive<DropDownMenuItem<Data> | readonly DropDownMenuItem<Data>[]>;

/** The answer of a contribution to a menu's data when the menu opens. */
export type DropDownMenuAnswer<Data = undefined> = (
  data: Data,
) => Items<Data> | Promise<Items<Data>>;

/** Says what a menu is and where it opens, for those who want to add to it. */
export type DropDownMenuKindDeclaration = {
  readonly kind: DropDownMenuKind<unknown>;
  readonly description: string;
};

export const dropDownMenuKindInjectionToken = getInjectionToken2<() => DropDownMenuKindDeclaration>(
  { id: "drop-down-menu-kind", cardinality: "zero-or-many" },
)();

const dropDownMenuItemTokenFor = <Data>(kind: DropDownMenuKind<Data>) =>
  getInjectionToken2<() => DropDownMenuAnswer<Data>>({
    id: `drop-down-menu-item-${kind}`,
    speciality: kind,
    cardinality: "one-or-many",
  })();

export const dropDownMenuItemInjectionToken = getInjectionToken2<() => DropDownMenuAnswer<unknown>>(
  {
    id: "drop-down-menu-item",
    cardinality: "zero-or-many",
  },
)(dropDownMenuItemTokenFor);

/** Adds a row to a menu. */
export const getDropDownMenuItemInjectableBunch = <Data>({
  id,
  kind,
  orderNumber,
  isVisible,
  Component,
}: {
  readonly id: string;
  readonly kind: DropDownMenuKind<Data>;
  readonly orderNumber?: number;
  readonly isVisible?: MaybeReactive<boolean> | ((data: Data) => MaybeReactive<boolean>);
  readonly Component: ComponentType<{ readonly data: Data }>;
}) =>
  getInjectableBunch({
    item: getInjectable2({
      id,
      injectionToken: dropDownMenuItemInjectionToken.for(kind) as AnyToken,
      instantiate: () => () => (data: Data) => ({
        id,
        orderNumber,
        isVisible: isFunction(isVisible) ? isVisible(data) : isVisible,
        Component,
      }),
    }),
  });

/** Adds rows that depend on the menu's data, come later, or need something of the container. */
export const getDropDownMenuItemsInjectableBunch = <
  Data,
  const Consumptions extends readonly AnyToken[] = readonly [],
>({
  id,
  kind,
  ...instantiable
}: {
  readonly id: string;
  readonly kind: DropDownMenuKind<Data>;
} & Instantiable<DropDownMenuAnswer<Data>, Consumptions>) => {
  const { consumptions = [], instantiate } = instantiable as Instantiable<DropDownMenuAnswer<Data>>;

  return getInjectableBunch({
    items: getInjectable2({
      id,
      consumptions,
      injectionToken: dropDownMenuItemInjectionToken.for(kind) as AnyToken,
      instantiate: (di) => {
        const answer = instantiate(di);

        return () => answer;
      },
    }),
  });
};

export const getDropDownMenuKindInjectableBunch = ({
  id,
  kind,
  description,
}: DropDownMenuKindDeclaration & { readonly id: string }) =>
  getInjectableBunch({
    kind: getInjectable2({
      id,
      injectionToken: dropDownMenuKindInjectionToken,
      instantiate: () => () => ({ kind, description }),
    }),
  });

/** The value of an element's `$dropDownMenu`. */
export type DropDownMenuSpec = {
  readonly kind: DropDownMenuKind<unknown>;
  /** "click" unless given. */
  readonly openOn?: "click" | "hover" | "right-click" | undefined;
  readonly data?: unknown;
  /** "bottom span-right" unless given. */
  readonly position?: PositionArea | undefined;
  /** "xxs" unless given. */
  readonly gap?: TShirtSize | undefined;
};

type Options = Omit<DropDownMenuSpec, "kind" | "data">;

/** `<Button $dropDownMenu={dropDownMenu(hotbarItemMenuKind, { openOn: "right-click", data: item })}>` */
export const dropDownMenu = <Data>(
  kind: DropDownMenuKind<Data>,
  ...[options]: [Data] extends [undefined]
    ? [options?: Options]
    : [options: Options & { readonly data: Data }]
): DropDownMenuSpec => ({ kind, ...options });

/** The props that a menu hands to its container. That passes on everything but the items. */
export type DropDownMenuContainerProps = {
  readonly ref?: RefCallback<HTMLElement> | undefined;
  readonly items: readonly DropDownMenuItem<unknown>[];
  readonly $anchoredAt: AnchoredAt;
  readonly onMouseEnter: () => void;
  readonly onMouseLeave: () => void;
  /** The rows. */
  readonly children: ReactNode;
};

const dropDownMenuContainerComponentTokenFor = (kind: DropDownMenuKind<unknown>) =>
  getInjectionToken2<() => ComponentType<DropDownMenuContainerProps>>({
    id: `drop-down-menu-container-component-${kind}`,
    speciality: kind,
    cardinality: "zero-or-one",
  })();

/** The panel that holds the rows of a kind, where that is not the usual one. */
export const dropDownMenuContainerComponentInjectionToken = getInjectionToken2<
  () => ComponentType<DropDownMenuContainerProps>
>({ id: "drop-down-menu-container-component", cardinality: "zero-or-one" })(
  dropDownMenuContainerComponentTokenFor,
);

/** The usual panel. Those of single kinds are built on it. */
export const DefaultDropDownMenuContainer = getInjectionTokenComponent2<
  DropDownMenuContainerProps & { readonly [prop: `$${string}`]: unknown }
>({ id: "default-drop-down-menu-container" })();

export type DropDownMenuProps = {
  readonly spec: DropDownMenuSpec;
  /** Takes the place of the element that opened the menu. */
  readonly anchorPoint?: Point | undefined;
  readonly takesFocus?: boolean | undefined;
  readonly onClose: () => void;
  readonly onMenuHoverChange?: ((isHovered: boolean) => void) | undefined;
};

/** An open menu. Elements render it for their `$dropDownMenu`. */
export const DropDownMenu = getInjectionTokenComponent2<DropDownMenuProps>({
  id: "drop-down-menu",
})();

/** Closes every open menu of a kind. */
export const closeDropDownMenuInjectionToken =
  getServiceInjectionToken<(kind: DropDownMenuKind<unknown>) => void>("close-drop-down-menu");

export const closeAllDropDownMenusInjectionToken = getServiceInjectionToken<() => void>(
  "close-all-drop-down-menus",
);

export const contextForClosingDropDownMenu = createContext<(() => void) | undefined>(undefined);

/** The function by which rows close their menu once they have done their work. */
export const useCloseDropDownMenu = (): (() => void) =>
  expectDefined(
    use(contextForClosingDropDownMenu),
    "Tried to close a drop-down menu while not inside one.",
  );
