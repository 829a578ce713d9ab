/*
 * Stacks the parts of a list page in one focusable column: the toolbar, two further groups of
 * contributed header parts, then the table. The header parts are found by the table's id and are
 * given the list's parameter, while the table content receives the props whole. Suspense surrounds
 * the table content alone, so the header stays drawn while that content is waiting.
 */
import { observer } from "mobx-react";
import { Suspense } from "react";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { Div } from "#ui/elements/elements.ts";
import { ContributedItems } from "#ui/elements/error-boundaries/contributed-items.tsx";
import { Centred } from "./centred.tsx";
import { type ItemListLayoutProps, NonInjectedItemListLayoutContent } from "./list-table.tsx";
import {
  defaultItemListHeaderItemInjectionToken,
  itemListHeaderToolbarItemInjectionToken,
  type ListPartProps,
  listContributables,
} from "./list-tokens.ts";
import { followKeysOfView, moveAmongRows } from "./move-among-rows.ts";

/**
 * Narrowing the token with `for(tableId)` keeps parts contributed to other lists out of this
 * header.
 */
const Parts = observer(
  ({
    parts,
    ...props
  }: ListPartProps & { readonly parts: typeof itemListHeaderToolbarItemInjectionToken }) => (
    <ContributedItems
      surface="item-list-header"
      token={parts.for(props.tableId)}
      parameters={[props.param]}
      itemProps={props}
    />
  ),
);

/** Draws the list of a kind: its toolbar, and below it the table of all that its filters keep. */
export const ItemListLayoutV2 = <Item, Param extends object>(
  props: ItemListLayoutProps<Item, Param>,
) => {
  // The header tokens don't know `Param`, so the cast to `never` lets a parameter of whatever type
  // pass through them.
  const part = { tableId: props.tableId, param: props.param as never };

  return (
    <Div
      $flex={{ direction: "vertical" }}
      $className="ItemListLayout"
      $ref={followKeysOfView}
      onKeyDown={moveAmongRows}
      tabIndex={-1}
      data-row-list
      {...(props.tableProps?.fitsRows ? { $flexChild: "fixed" } : { $height: "full" })}
    >
      <div role="toolbar" className="ItemListToolbar">
        <Parts parts={itemListHeaderToolbarItemInjectionToken} {...part} />
      </div>
      <Parts parts={defaultItemListHeaderItemInjectionToken} {...part} />
      <Parts parts={listContributables.headerComponentInjectionToken} {...part} />
      <Suspense
        fallback={
          <Centred>
            <Spinner $size="xl" data-testid={props.spinnerTestId} />
          </Centred>
        }
      >
        <NonInjectedItemListLayoutContent {...props} />
      </Suspense>
    </Div>
  );
};
