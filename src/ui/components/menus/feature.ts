/*
 * Registers the rows that a drop-down menu of actions shows, along with the stylesheets of menus.
 * Its dependencies bring the confirm dialog, the drop-down menus and the icons that the actions
 * use.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { dropDownMenuFeature } from "#ui/components/drop-down-menu/feature.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { confirmDialogFeature } from "#ui/components/modals/feature.ts";
import { menuActionsRows } from "./menu-actions.tsx";
import { menuActionsStylesheet, menuStylesheet } from "./stylesheet.ts";

export const menuFeature = getFeature({
  id: "menu-feature",
  register: (di) => di.register(menuActionsRows, menuActionsStylesheet, menuStylesheet),
  dependencies: [confirmDialogFeature, dropDownMenuFeature, iconFeature],
});
