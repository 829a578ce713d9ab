import type { IComputedValue } from "mobx";
import type { Di } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Composite } from "#core/utilities/contributions/composite.ts";
import type { MaybeReactive } from "#core/utilities/reactive/reactive.ts";
import type { MenuRole, MenuTemplate } from "#desktop/contracts.ts";

/** Where an item hangs in the menu, and whether it is there. */
type Place = {
  /** Unique among all items. */
  readonly id: string;
  /** "root" for the menus at the top, such as "view", "window" and "help". */
  readonly parentId: string;
  readonly orderNumber?: number;
  readonly isVisible?: MaybeReactive<boolean>;
  readonly isHidden?: MaybeReactive<boolean>;
};

/** Works in every window, also while the menu is closed: "CmdOrCtrl+M". */
type WithShortcut = { readonly keyboardShortcut?: string };

export type ApplicationMenuItem = Place &
  (
    | { readonly kind: "top-level-menu"; readonly label: string }
    | { readonly kind: "sub-menu"; readonly label: string }
    | (WithShortcut & {
        readonly kind: "clickable-menu-item";
        readonly label: string;
        readonly onClick: () => void;
      })
    | (WithShortcut & {
        readonly kind: "os-action-menu-item";
        readonly label: string;
        readonly actionName: MenuRole;
      })
    | { readonly kind: "separator" }
  );

/** The items of the application menu. */
export const applicationMenuItemInjectionToken = getInjectionToken2<() => ApplicationMenuItem>({
  id: "application-menu-item",
  cardinality: "zero-or-many",
})();

type Menus = readonly Composite<ApplicationMenuItem>[];

/** The visible menus at the top, each with what hangs below it, as features come and go. */
export const applicationMenuItemCompositeInjectionToken = getServiceInjectionToken<
  IComputedValue<Menus>
>("application-menu-item-composite");

/** Turns menus into what the desktop shell draws. */
export const getApplicationMenuTemplateInjectionToken = getServiceInjectionToken<
  (menus: Menus) => MenuTemplate
>("get-application-menu-template");

/**
 * Adds to the application menu, from any package of the main process:
 *
 *     export const exportLogsMenuItemInjectable = getMenuItemInjectable("export-logs", (di) => ({
 *       kind: "clickable-menu-item",
 *       id: "export-logs",
 *       parentId: "help",
 *       label: "Export Logs",
 *       onClick: () => di.inject(exportLogsInjectable)(),
 *     }));
 */
export const getMenuItemInjectable = (id: string, instantiate: (di: Di) => ApplicationMenuItem) =>
  getInjectable({ id, injectionToken: applicationMenuItemInjectionToken, instantiate });
