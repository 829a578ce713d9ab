import type { IComputedValue } from "mobx";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { MaybeReactive } from "#core/utilities/reactive/reactive.ts";

export type TrayMenuItem = {
  /** Unique among all items. */
  readonly id: string;
  /** Nothing for an item at the top. An item with others below it opens them, and can't be clicked. */
  readonly parentId?: string;
  readonly orderNumber?: number;
  readonly visible?: MaybeReactive<boolean>;
} & (
  | { readonly separator: true }
  | {
      readonly separator?: false;
      readonly label: MaybeReactive<string>;
      readonly enabled?: MaybeReactive<boolean>;
      readonly tooltip?: MaybeReactive<string>;
      readonly click?: () => void;
    }
);

/**
 * An item of the menu of the icon in the system's tray. Any package of the main process contributes to it:
 *
 *     export const syncTrayMenuItemInjectable = getInjectable({
 *       id: "sync-tray-menu-item",
 *       injectionToken: trayMenuItemInjectionToken,
 *       instantiate: (di) => ({
 *         id: "sync",
 *         orderNumber: 20,
 *         label: "Synchronise",
 *         enabled: di.inject(isOnlineInjectable),
 *         click: di.inject(synchroniseInjectable),
 *       }),
 *     });
 */
export const trayMenuItemInjectionToken = getInjectionToken2<() => TrayMenuItem>({
  id: "tray-menu-item",
  cardinality: "zero-or-many",
})();

/** The names of images that features show in the place of the usual one while they have news: "trayIcon". */
export const trayImageInjectionToken = getInjectionToken2<() => IComputedValue<string | undefined>>(
  { id: "tray-image", cardinality: "zero-or-many" },
)();
