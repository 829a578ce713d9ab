/*
 * Works select controls through three attribute names: `select` for the control, `select-options`
 * for its menu and `select-option` for an entry. Options are searched for inside the menu of the
 * given id, so equal values in other menus don't clash.
 */
import type { Discover } from "./discovery.ts";

/** The user's ways with the select controls among what `discover` finds, each by its id. */
export const selectFor = (discover: Discover) => ({
  openMenu: (id: string): Promise<void> => discover.getSingleElement("select", id).click(),

  selectOption: (id: string, value: string): Promise<void> =>
    discover
      .getSingleElement("select-options", id)
      .getSingleElement("select-option", value)
      .click(),

  getMenuOptions: (id: string) => {
    const menu = discover.querySingleElement("select-options", id);

    // An absent menu counts as closed here, whereas `selectOption` throws for it.
    return menu.discovered
      ? {
          isOpen: true as const,
          options: menu.queryAllElements("select-option").map(({ attributeValue, discovered }) => ({
            value: attributeValue,
            text: discovered?.textContent ?? "",
          })),
        }
      : { isOpen: false as const };
  },

  getTextOfSelectedMenuItem: (id: string): string =>
    discover.getSingleElement("select", id).discovered.textContent ?? "",
});
