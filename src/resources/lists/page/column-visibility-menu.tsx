/*
 * Fills the menu that shows and hides the columns of a list. The menu's data names the table and
 * its parameter, which lead to the list's aggregated columns and to its set of hidden column ids.
 * A click on a row toggles one id in that set, and since it holds what is hidden, a column that is
 * not mentioned there is visible.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { toggleIn } from "#core/utilities/collections/sets.ts";
import { isString } from "#core/utilities/values/guards.ts";
import {
  getDropDownMenuItemsInjectableBunch,
  getDropDownMenuKind,
} from "#ui/components/drop-down-menu/contracts.ts";
import { DropDownMenuItemRow } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import { Checkbox } from "#ui/components/inputs/checkbox.tsx";
import type { AggregatedColumn } from "./list-columns.ts";
import { type ListPartProps, listConsumables, listContributables } from "./list-tokens.ts";

/** Opens from the corner of a list, and shows and hides its columns. */
export const columnVisibilityMenuKind = getDropDownMenuKind<ListPartProps>()("column-visibility");

/**
 * A header can be a component or an empty string, and neither can serve as a label here, so the id
 * stands in for it.
 */
const nameOf = ({ id, header }: AggregatedColumn) => (isString(header) && header ? header : id);

const ColumnRow = observer(
  ({ column, data }: { readonly column: AggregatedColumn; readonly data: ListPartProps }) => {
    const hidden = useInject(
      listContributables.hiddenTableColumnsStateInjectionToken.for(data.tableId),
      data.param,
    );

    return (
      <DropDownMenuItemRow
        role="menuitemcheckbox"
        aria-checked={!hidden.has(column.id)}
        $onClick={() => runInAction(() => toggleIn(hidden, column.id))}
      >
        <Checkbox checked={!hidden.has(column.id)} $margin={{ right: "xs" }} aria-hidden />
        {nameOf(column)}
      </DropDownMenuItemRow>
    );
  },
);

export const columnVisibilityItems = getDropDownMenuItemsInjectableBunch({
  id: "column-visibility-items",
  kind: columnVisibilityMenuKind,
  consumptions: [listConsumables.aggregatedColumnsInjectionToken],
  // Columns with `showWithColumn` get no row of their own. They are dropped before the numbering,
  // so the order numbers run 0, 1, 2 without gaps.
  instantiate: (di) => (data) =>
    di
      .inject(listConsumables.aggregatedColumnsInjectionToken.for(data.tableId))(data.param)
      .get()
      .filter(({ showWithColumn }) => !showWithColumn)
      .map((column: AggregatedColumn, orderNumber: number) => ({
        id: column.id,
        orderNumber,
        Component: () => <ColumnRow column={column} data={data} />,
      })),
});
