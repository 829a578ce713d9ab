/*
 * Shows in a list's toolbar how many items it has, or a spinner while that is unknown. The
 * component gathers five reactive values of the list, and a pure function turns them into the
 * text, which lets the wording be tested without rendering.
 */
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

const format = new Intl.NumberFormat("en").format;

/** "3 of 10 items", "3 of the first 1000 of 100,529 items", "500 items, more come", "500 items so far" */
export const getCountText = ({
  shown,
  all,
  unlisted,
  isReady,
  hasFailed,
}: {
  readonly shown: number;
  readonly all: number;
  readonly unlisted: number;
  readonly isReady: boolean;
  /** Whether something keeps the rest from coming. */
  readonly hasFailed: boolean;
}) => {
  // Empty when no filter hides anything, which keeps "500 of 500 items" from appearing.
  const part = shown === all ? "" : `${shown} of `;

  // Items left unlisted matter only once loading is over. With 3 shown, 1000 loaded and 9 unlisted
  // this gives "3 of the first 1000 of 1,009 items"; with all 1000 shown, "first 1000 of 1,009
  // items".
  if (isReady && unlisted > 0) {
    return `${part && `${part}the `}first ${all} of ${format(all + unlisted)} items`;
  }

  // A failure changes the text only while the list isn't ready, since a complete list has nothing
  // left to wait for.
  const rest = isReady ? "" : hasFailed ? " so far" : ", more come";

  return `${part}${all} ${all === 1 ? "item" : "items"}${rest}`;
};

/** How many items a list shows. Where there is no room for all of the text, there is none of it. */
export const ItemCountToolbarComponent = observer(({ tableId, param }: ListPartProps) => {
  const { amountOfItemsInjectionToken, filteredItemsInjectionToken, isReadyInjectionToken } =
    listConsumables;
  const { loadErrorsInjectionToken, unlistedCountInjectionToken } = listConsumables;
  const shown = useInjectAsReactive(filteredItemsInjectionToken.for(tableId), param).get();
  const all = useInjectAsReactive(amountOfItemsInjectionToken.for(tableId), param).get();

  const isReady = useInjectAsReactive(isReadyInjectionToken.for(tableId), param).get();
  const unlisted = useInjectAsReactive(unlistedCountInjectionToken.for(tableId), param).get();
  const errors = useInjectAsReactive(loadErrorsInjectionToken.for(tableId), param).get();
  // These are the observables and not their values, so a count of 0 still passes. Errors are left
  // out on purpose of this check: while they are missing, the text is written as if nothing had
  // failed.
  const isKnown = shown && all && isReady && unlisted;

  return (
    <Div $className="ItemCount" role="status">
      {isKnown && (isReady.get() || all.get() > 0) ? (
        <span>
          {getCountText({
            shown: shown.get().length,
            all: all.get(),
            unlisted: unlisted.get(),
            isReady: isReady.get(),
            hasFailed: Boolean(errors?.get()?.length),
          })}
        </span>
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
