import { observer } from "mobx-react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { useInjectAsReactive } from "#core/container/components/use-sync-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import {
  itemListHeaderToolbarItemInjectionToken,
  type ListPartProps,
  listConsumables,
} from "#resources/lists/page/list-tokens.ts";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import type { AnyTableKind } from "#ui/components/table/contracts.ts";
import { Div } from "#ui/elements/elements.ts";

/** "3 of 10 items" */
const getCountText = (shown: number, all: number) =>
  `${shown === all ? "" : `${shown} of `}${all} ${all === 1 ? "item" : "items"}`;

/** How many items a list shows. Where there is no room for all of the text, there is none of it. */
export const ItemCountToolbarComponent = observer(({ tableId, param }: ListPartProps) => {
  const { filteredItemsInjectionToken, itemsInjectionToken } = listConsumables;
  const shown = useInjectAsReactive(filteredItemsInjectionToken.for(tableId), param).get();
  const all = useInjectAsReactive(itemsInjectionToken.for(tableId), param).get();

  return (
    <Div $className="ItemCount" role="status">
      {shown && all ? (
        <span>{getCountText(shown.get().length, all.get().length)}</span>
      ) : (
        <span>
          <Spinner $size="s" /> items
        </span>
      )}
    </Div>
  );
});

export const getItemCountToolbarItemInjectable = (tableId: AnyTableKind) =>
  getInjectable({
    id: `item-count-toolbar-item-for(${tableId})`,
    injectionToken: itemListHeaderToolbarItemInjectionToken.for(tableId),
    instantiate: () => ({ orderNumber: 100, Component: ItemCountToolbarComponent }),
  });

/** Tells above a list how many items it has. */
export const getItemCountToolbarItemBunch = ({ tableId }: { readonly tableId: AnyTableKind }) =>
  getInjectableBunch({ toolbarItemInjectable: getItemCountToolbarItemInjectable(tableId) });
