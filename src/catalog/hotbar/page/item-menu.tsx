/*
 * Declares the menu for an item of the hotbar and puts its first entry there, the one that unpins
 * the item. The menu hands the item to the entry as `data`, and the entry passes it on to the
 * eject operation.
 */
import { useInject } from "#core/container/components/use-inject.ts";
import {
  getDropDownMenuItemInjectableBunch,
  getDropDownMenuKindInjectableBunch,
} from "#ui/components/drop-down-menu/contracts.ts";
import { DropDownMenuAction } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import { DeleteOutlineIcon } from "#ui/components/icons/named-icons.tsx";
import {
  ejectHotbarItemInjectionToken,
  hotbarItemMenuKind,
  hotbarItemMenuOrderNumbers,
} from "../contracts.ts";

export const hotbarItemMenuKindBunch = getDropDownMenuKindInjectableBunch({
  id: "hotbar-item-menu-kind",
  kind: hotbarItemMenuKind,
  description: "Opens by a right click on an item of the hotbar.",
});

export const removeFromHotbarMenuItemBunch = getDropDownMenuItemInjectableBunch({
  id: "remove-from-hotbar-menu-item",
  kind: hotbarItemMenuKind,
  orderNumber: hotbarItemMenuOrderNumbers.removeFromHotbar,
  Component: ({ data }) => {
    // The operation looks for the item in the bank that is shown, and its promise rejects if the
    // item isn't there.
    const eject = useInject(ejectHotbarItemInjectionToken);

    return (
      <DropDownMenuAction Icon={DeleteOutlineIcon} $onClick={() => eject(data)}>
        Remove from hotbar
      </DropDownMenuAction>
    );
  },
});
