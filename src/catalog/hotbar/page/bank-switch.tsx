/*
 * Shows the number of the current bank on a button, with a menu for switching, adding and removing
 * banks. All state comes from hotbarInjectable: the components read its observables and call its
 * methods, and keep nothing themselves. Banks have ids but no names, so the number shown is the
 * position in bankIds plus one. The rows come from separate contributions to one menu kind, and
 * their order numbers alone keep the banks above the two actions.
 */
import { computed } from "mobx";
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import {
  dropDownMenu,
  getDropDownMenuItemInjectableBunch,
  getDropDownMenuItemsInjectableBunch,
  getDropDownMenuKind,
} from "#ui/components/drop-down-menu/contracts.ts";
import { DropDownMenuAction } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import { AddIcon, CheckIcon, DeleteIcon } from "#ui/components/icons/named-icons.tsx";
import { Button } from "#ui/elements/elements.ts";
import { hotbarInjectable } from "./state.ts";

const hotbarBankMenuKind = getDropDownMenuKind()("hotbar-bank-menu");

/** Shows which bank the user sees, and opens the menu of all. */
export const BankSwitch = observer(() => {
  const { bankIds, currentBankId } = useInject(hotbarInjectable);
  // With the ids ["x", "y"] and "y" as the current one this is 1 + 1 = 2. If "x" is removed, "y"
  // becomes bank 1, so a number must not be kept as a reference to a bank.
  const number = bankIds.get().indexOf(currentBankId.get()) + 1;

  return (
    <Button
      $size="3xl"
      $border={{ radius: "s" }}
      $interactive
      $tooltip={{ contentText: `Bank ${number}`, position: "right" }}
      $dropDownMenu={dropDownMenu(hotbarBankMenuKind, { position: "right span-top" })}
    >
      {number}
    </Button>
  );
});

/**
 * Takes only the id and looks up position and selection itself, so the check mark moves and the
 * numbers shift without new props.
 */
const BankRow = observer(({ bankId }: { readonly bankId: string }) => {
  const { bankIds, currentBankId, selectBank } = useInject(hotbarInjectable);

  return (
    <DropDownMenuAction
      $onClick={() => selectBank(bankId)}
      trailing={currentBankId.get() === bankId && <CheckIcon $size="m" />}
    >
      {`Bank ${bankIds.get().indexOf(bankId) + 1}`}
    </DropDownMenuAction>
  );
});

export const getBankRowsInjectable = make("get-hotbar-bank-rows", (di) => {
  const { bankIds } = di.inject(hotbarInjectable);

  // The order number is the index, so three banks get 0, 1 and 2, well below the 1,000 and 1,010
  // of the actions that follow them.
  return computed(() =>
    bankIds.get().map((bankId, index) => ({
      id: bankId,
      orderNumber: index,
      Component: BankRow,
      componentProps: { bankId },
    })),
  );
});

export const bankRowsBunch = getDropDownMenuItemsInjectableBunch({
  id: "hotbar-banks-menu-items",
  kind: hotbarBankMenuKind,
  instantiate: (di) => () => di.inject(getBankRowsInjectable)(),
});

export const newBankRowBunch = getDropDownMenuItemInjectableBunch({
  id: "new-hotbar-bank-menu-item",
  kind: hotbarBankMenuKind,
  orderNumber: 1_000,
  // Needs no observer, unlike the other rows, because it reads no observable and only takes a
  // method from the state.
  Component: () => {
    const { addBank } = useInject(hotbarInjectable);

    return (
      <DropDownMenuAction Icon={AddIcon} $onClick={addBank}>
        New bank
      </DropDownMenuAction>
    );
  },
});

export const removeBankRowBunch = getDropDownMenuItemInjectableBunch({
  id: "remove-hotbar-bank-menu-item",
  kind: hotbarBankMenuKind,
  orderNumber: 1_010,
  Component: observer(() => {
    const { bankIds, currentBankId, removeBank } = useInject(hotbarInjectable);

    // With a single bank 1 > 1 is false and the row is disabled, so the last bank can't be removed
    // from this menu. The current id is read at the click, so the bank being shown then is the one
    // removed.
    return (
      <DropDownMenuAction
        Icon={DeleteIcon}
        $enabled={bankIds.get().length > 1}
        $onClick={() => removeBank(currentBankId.get())}
      >
        Remove this bank
      </DropDownMenuAction>
    );
  }),
});
