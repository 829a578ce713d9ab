import { getFeature } from "#core/container/features/feature.ts";
import { dropDownMenuFeature } from "#ui/components/drop-down-menu/feature.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { confirmDialogFeature } from "#ui/components/modals/feature.ts";
import { menuStylesheet } from "./menu.tsx";
import { menuActionsRows } from "./menu-actions.tsx";

export const menuFeature = getFeature({
  id: "menu-feature",
  register: (di) => di.register(menuActionsRows, menuStylesheet),
  dependencies: [confirmDialogFeature, dropDownMenuFeature, iconFeature],
});
