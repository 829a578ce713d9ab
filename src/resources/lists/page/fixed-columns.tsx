/*
 * Builds the definitions of a list's first and last columns. The selection lives in
 * `selectedRowIds`, a set that the header, the row check boxes and the click handlers share.
 * Clicks change it inside MobX actions, and the check boxes read it inside observer components, so
 * a change redraws them without new column definitions.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react";
import type { ReactNode } from "react";
import { type ComponentDi, useInject } from "#core/container/components/use-inject.ts";
import { toggleIn } from "#core/utilities/collections/sets.ts";
import { MoreButton } from "#ui/components/buttons/action-buttons.tsx";
import { dropDownMenu } from "#ui/components/drop-down-menu/contracts.ts";
import { Checkbox } from "#ui/components/inputs/checkbox.tsx";
import type { ColumnDefinition } from "#ui/components/table/columns.ts";
import type { TableKind } from "#ui/components/table/contracts.ts";
import { columnVisibilityMenuKind } from "./column-visibility-menu.tsx";
import { getTokensOfList } from "./list-tokens.ts";

// The columns at both ends of a list, which stay where they are.

const size = { size: 40, minSize: 40, maxSize: 40, enableResizing: false, enableDragging: false };

type ListProps<Item, Param> = { readonly tableId: TableKind<Item>; readonly param: Param };

const SelectAll = observer(<Item, Param>({ tableId, param }: ListProps<Item, Param>) => {
  const { consumables } = getTokensOfList<Item, Param>(tableId);
  const items = useInject(consumables.filteredItemsInjectionToken, param).get();
  const selectedItems = useInject(consumables.selectedItemsInjectionToken, param).get();
  const selectedRowIds = useInject(consumables.selectedRowIdsInjectionToken, param);
  const getRowId = useInject(consumables.getRowIdInjectionToken, param);
  // The selected items are a part of the filtered ones, so equal lengths mean that all are
  // selected. With 3 rows and 2 selected, a click selects all 3, and the next one clears them.
  // Without the check for more than 0 items, an empty list would appear checked, as 0 equals 0.
  // Replacing the set also drops the ids of rows that a filter hides.
  const areAllSelected = items.length > 0 && selectedItems.length === items.length;

  return (
    <Checkbox
      aria-label="Select all"
      checked={areAllSelected}
      $onClick={() =>
        runInAction(() => selectedRowIds.replace(areAllSelected ? [] : items.map(getRowId)))
      }
    />
  );
}) as <Item, Param>(props: ListProps<Item, Param>) => ReactNode;

/**
 * Takes a function instead of a boolean so that the set is read while this component renders. MobX
 * then ties the redraw to the check box.
 */
const RowCheckbox = observer(({ isSelected }: { readonly isSelected: () => boolean }) => (
  <Checkbox aria-label="Select" checked={isSelected()} />
));

/** The first column, with a check box for each row. */
export const getSelectionColumn = <Item, Param extends object>(
  di: ComponentDi,
  { tableId, param }: ListProps<Item, Param>,
): ColumnDefinition<Item, unknown> => {
  const { consumables } = getTokensOfList<Item, Param>(tableId);
  const selectedRowIds = di.inject(consumables.selectedRowIdsInjectionToken, param);
  const getRowId = di.inject(consumables.getRowIdInjectionToken, param);

  return {
    ...size,
    id: "id-0",
    header: () => <SelectAll tableId={tableId} param={param} />,
    renderValue: (item) => <RowCheckbox isSelected={() => selectedRowIds.has(getRowId(item))} />,
    meta: {
      takeOverControl: true,
      // The check box has no click handler of its own; this one does the toggling.
      $onClickFor: (item) => () => runInAction(() => toggleIn(selectedRowIds, getRowId(item))),
    },
  };
};

/** The last column, with the menu of each row, and that of the columns in its header. */
export const getMenuColumn = <Item, Param extends object>(
  { tableId, param }: ListProps<Item, Param>,
  isConfigurable: boolean,
  renderItemMenu: ((item: Item) => ReactNode) | undefined,
): ColumnDefinition<Item, unknown> => ({
  ...size,
  id: "menu",
  // When the columns can't be configured this gives false, which React draws as nothing.
  header: () =>
    isConfigurable && (
      <MoreButton
        aria-label="Columns"
        $dropDownMenu={dropDownMenu(columnVisibilityMenuKind, {
          position: "bottom span-left",
          data: { tableId, param: param as never },
        })}
      />
    ),
  renderValue: (item) => renderItemMenu?.(item),
  meta: { takeOverControl: true },
});
