/*
 * Keeps the menus that are open, each under its id and with a link to its parent. Closing is a
 * request: the stack calls a menu's requestClose, and the entry goes when the menu itself
 * deregisters. The two injectables at the end hand out the closing functions alone.
 */
import { observable, runInAction } from "mobx";
import { make, provide } from "#core/container/injectable.ts";
import {
  closeAllDropDownMenusInjectionToken,
  closeDropDownMenuInjectionToken,
  type DropDownMenuKind,
} from "./contracts.ts";

type OpenMenu = {
  readonly menuId: string;
  readonly kind: DropDownMenuKind<unknown>;
  /** The menu whose row opened this one. */
  readonly parentMenuId: string | undefined;
  readonly requestClose: () => void;
};

/** The menus that are open in the window. */
export const menuStackInjectable = make("drop-down-menu-stack", () => {
  const menus = observable.map<string, OpenMenu>([], { deep: false });

  // Climbs the parent links. If A opened B and B opened C, C is found below A by way of B. A menu
  // is not its own descendant.
  const isDescendantOf = (menuId: string, { parentMenuId }: OpenMenu): boolean => {
    const parent = menus.get(parentMenuId ?? "");

    return parentMenuId === menuId || (parent !== undefined && isDescendantOf(menuId, parent));
  };

  const close = (isConcerned: (menu: OpenMenu) => boolean) => {
    // Works on a copy, as a request may deregister menus while the loop is running.
    for (const menu of [...menus.values()].filter(isConcerned)) {
      menu.requestClose();
    }
  };

  return {
    register: (menu: OpenMenu) => runInAction(() => menus.set(menu.menuId, menu)),
    deregister: (menuId: string) => runInAction(() => menus.delete(menuId)),
    closeAllOfKind: (kind: DropDownMenuKind<unknown>) => close((menu) => menu.kind === kind),
    closeAll: () => close(() => true),
    hasOpenDescendant: (menuId: string) =>
      [...menus.values()].some((menu) => isDescendantOf(menuId, menu)),
  };
});

export const closeDropDownMenuInjectable = provide(
  closeDropDownMenuInjectionToken,
  (di) => di.inject(menuStackInjectable).closeAllOfKind,
);

export const closeAllDropDownMenusInjectable = provide(
  closeAllDropDownMenusInjectionToken,
  (di) => di.inject(menuStackInjectable).closeAll,
);
