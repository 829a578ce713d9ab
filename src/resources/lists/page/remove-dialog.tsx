import { Fragment } from "react";
import { useDi, useInject } from "#core/container/components/use-inject.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { isFunction } from "#core/utilities/values/guards.ts";
import {
  type ConfirmDialogProps,
  openConfirmDialogInjectable,
} from "#ui/components/modals/confirm-dialog-state.ts";
import type { TableKind } from "#ui/components/table/contracts.ts";
import { P } from "#ui/elements/elements.ts";
import { getTokensOfList } from "./list-tokens.ts";

export type RemoveDialogProps = Partial<ConfirmDialogProps>;

const longestList = 5;

const nameOf = (item: unknown) => {
  if (isObject(item) && "getName" in item && isFunction(item.getName)) {
    return String(item.getName());
  }

  return String(isObject(item) && "name" in item ? item.name : item);
};

const Names = ({ items }: { readonly items: readonly unknown[] }) =>
  items.slice(0, longestList).map((item, index) => (
    <Fragment key={index}>
      {index > 0 && ", "}
      <b>{nameOf(item)}</b>
    </Fragment>
  ));

const Message = ({ items }: { readonly items: readonly unknown[] }) =>
  items.length > 1 ? (
    <P>
      Remove <b>{items.length}</b> items <Names items={items} />
      {items.length > longestList && (
        <>
          , and <b>{items.length - longestList}</b> more
        </>
      )}
      ?
    </P>
  ) : (
    <P>
      Remove item <Names items={items} />?
    </P>
  );

/** Asks before it removes items from a list. Of one that still loads, all may be selected that have come. */
export const useRemoveDialog = <Item, Param extends object>(
  tableId: TableKind<Item>,
  param: Param,
  isReady: boolean,
  customize?: (items: readonly Item[]) => RemoveDialogProps,
) => {
  const di = useDi();
  const openConfirmDialog = useInject(openConfirmDialogInjectable);

  return (items: readonly Item[]) =>
    openConfirmDialog({
      className: "warning",
      labelOk: "Remove",
      message: () => (
        <>
          <Message items={items} />
          {!isReady && <P>More items are on their way to the list. They stay.</P>}
        </>
      ),
      ok: async () => {
        const { removeItemsInjectionToken } = getTokensOfList<Item, Param>(tableId).consumables;
        const removeItems = await di.inject(removeItemsInjectionToken, param);

        return removeItems(items);
      },
      ...customize?.(items),
    });
};
