/*
 * Turns a flat list of items, linked by parent ids, into the nested entries of a tray menu. Two
 * functions call each other: one collects the items below a parent, the other makes an entry of
 * each and asks for what is below it.
 */
import { matchesParentIdOrUndefined } from "#core/utilities/contributions/contributions.ts";
import type { TrayMenu, TrayMenuEntry } from "#desktop/contracts.ts";

/** A visible item as it is at the moment. */
export type ResolvedTrayMenuItem = { readonly id: string; readonly parentId?: string } & (
  | { readonly separator: true }
  | {
      readonly separator?: false;
      readonly label: string;
      readonly enabled: boolean;
      readonly tooltip?: string | undefined;
      readonly click?: () => void;
    }
);

/** The menu as the desktop shell shows it, in the order of the items. */
export const toTrayMenuOptions = (items: readonly ResolvedTrayMenuItem[]): TrayMenu => {
  const toOption = (item: ResolvedTrayMenuItem): TrayMenuEntry => {
    if (item.separator) {
      return { id: item.id, type: "separator" };
    }

    const { id, label, enabled, tooltip: toolTip, click } = item;
    const submenu = getOptionsBelow(id);

    // An item with others below it loses its click, as it only opens its submenu.
    return submenu.length > 0
      ? { id, label, enabled, toolTip, type: "submenu", submenu }
      : { id, label, enabled, toolTip, type: "normal", click };
  };

  const getOptionsBelow = (parentId: string | undefined) =>
    items.filter(matchesParentIdOrUndefined(parentId)).map(toOption);

  // Starts from items without a parent, so one whose parent is absent is left out together with
  // everything below it.
  return getOptionsBelow(undefined);
};
