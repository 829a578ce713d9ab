/*
 * Turns the tree of menu items into the nested template for the desktop shell.
 * `getApplicationMenuTemplate` maps the items of one level and `toEntry` calls it again for their
 * children, down to the leaves. Order and visibility are taken as they come, since the tree has
 * settled them before.
 */
import { provide } from "#core/container/injectable.ts";
import type { Composite } from "#core/utilities/contributions/composite.ts";
import { checkThatAllDiscriminablesAreExhausted } from "#core/utilities/contributions/contributions.ts";
import type { MenuEntry, MenuTemplate } from "#desktop/contracts.ts";
import {
  type ApplicationMenuItem,
  getApplicationMenuTemplateInjectionToken,
} from "../contracts.ts";

const toEntry = ({ value: item, children }: Composite<ApplicationMenuItem>): MenuEntry => {
  switch (item.kind) {
    case "top-level-menu":
    case "sub-menu":
      // A menu without children gets an empty list, not undefined, so it remains a menu.
      return { label: item.label, submenu: getApplicationMenuTemplate(children) };
    case "clickable-menu-item":
      return { label: item.label, ...acceleratorOf(item), click: item.onClick };
    case "os-action-menu-item":
      return { label: item.label, ...acceleratorOf(item), role: item.actionName };
    case "separator":
      return { type: "separator" };
    default:
      // A kind without a case of its own ends up here.
      throw checkThatAllDiscriminablesAreExhausted(item);
  }
};

/**
 * Without a shortcut the key is left out altogether, instead of being present as undefined.
 */
const acceleratorOf = ({ keyboardShortcut }: { readonly keyboardShortcut?: string }) =>
  keyboardShortcut ? { accelerator: keyboardShortcut } : {};

export const getApplicationMenuTemplate = (
  menus: readonly Composite<ApplicationMenuItem>[],
): MenuTemplate => menus.map(toEntry);

export const getApplicationMenuTemplateInjectable = provide(
  getApplicationMenuTemplateInjectionToken,
  () => getApplicationMenuTemplate,
);
