import { observable } from "mobx";
import { observer } from "mobx-react";
import {
  Children,
  type ComponentProps,
  isValidElement,
  type ReactElement,
  type ReactNode,
  useState,
} from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { orderBy } from "#core/utilities/collections/sorting.ts";
import { cssNames } from "#core/utilities/texts/css-names.ts";
import { expectDefined } from "#core/utilities/values/defined.ts";
import { tablesRowLineHeightInjectable } from "#settings/user-preferences/contracts.ts";
import { InParts } from "#ui/components/layout/in-parts.tsx";
import { Div } from "#ui/elements/elements.ts";
import { SortContext, type SortKeys, type SortState, type SortStateBox } from "./sorting.ts";
import { VirtualList } from "./virtual-list.tsx";

/** Above and below the text of a row, in pixels. */
const rowPadding = 8;

type TableHeadProps = ComponentProps<typeof Div> & {
  /** Stays in view while the table scrolls. */
  readonly sticky?: boolean | undefined;
  /** Without a background. */
  readonly flat?: boolean | undefined;
  readonly nowrap?: boolean | undefined;
};

export const TableHead = ({ sticky, flat, nowrap, $className, ...props }: TableHeadProps) => (
  <Div {...props} $className={["TableHead", { sticky, flat, nowrap }, $className]} />
);

type TableRowProps<Item> = ComponentProps<typeof Div> & {
  readonly selected?: boolean | undefined;
  readonly disabled?: boolean | undefined;
  readonly nowrap?: boolean | undefined;
  /** What the row is sorted by. Tables that can be sorted leave out rows without it. */
  readonly sortItem?: Item;
  /** For larger tables, which search their rows. */
  readonly searchItem?: unknown;
};

export const TableRow = <Item,>({
  selected,
  disabled,
  nowrap,
  sortItem: _sortItem,
  searchItem: _searchItem,
  $className,
  ...props
}: TableRowProps<Item>) => (
  <Div {...props} $className={["TableRow", { selected, disabled, nowrap }, $className]} />
);

type TableProps<Item> = {
  readonly id?: string | undefined;
  readonly className?: string | undefined;
  readonly items?: readonly Item[] | undefined;
  readonly renderRow?: ((item: Item) => ReactNode) | undefined;
  /** A `TableHead`, and the rows that are not made of items. */
  readonly children?: ReactNode;
  readonly sortable?: SortKeys<Item> | undefined;
  /** For callers that keep what the user sorts by. */
  readonly sortByState?: SortStateBox | undefined;
  readonly noItems?: ReactNode;
  /** Draws only the rows in view, made by `getTableRow`. */
  readonly virtual?: boolean | undefined;
  /** In pixels. Otherwise the rows take the height that there is. */
  readonly virtualHeight?: number | undefined;
  readonly getTableRow?: ((item: Item) => ReactNode) | undefined;
  readonly getRowId?: ((item: Item) => string) | undefined;
  readonly selectable?: boolean | undefined;
  readonly scrollable?: boolean | undefined;
  readonly autoSize?: boolean | undefined;
  /** Drawn after the rows. */
  readonly innerElement?: ReactNode;
  /** For larger tables, which keep it. */
  readonly tableState?: unknown;
};

const isElementOf = (
  node: ReactNode,
  component: unknown,
): node is ReactElement<TableRowProps<never>> => isValidElement(node) && node.type === component;

/**
 * A small table in a panel or dialog. Long lists are drawn by the `Table` of `components/table/`:
 *
 *     <Table items={rules} renderRow={(rule) => <TableRow key={rule.id} sortItem={rule}>…</TableRow>}>
 *       <TableHead><TableCell sortBy="host">Host</TableCell></TableHead>
 *     </Table>
 */
export const Table = observer(
  <Item extends object>({
    id,
    className,
    items = [],
    renderRow,
    children,
    sortable,
    sortByState,
    noItems,
    virtual,
    virtualHeight,
    getTableRow,
    getRowId,
    innerElement,
    tableState: _,
    ...flags
  }: TableProps<Item>) => {
    const [ownState] = useState<SortStateBox>(() =>
      observable.box<SortState>(undefined, { deep: false }),
    );
    const sorting = sortByState ?? ownState;
    const lineHeight = useInject(tablesRowLineHeightInjectable).get();
    const content = Children.toArray(children);

    const sort = <Sorted extends object>(
      list: readonly Sorted[],
      toItem: (sorted: Sorted) => Item,
    ) => {
      const state = sorting.get();
      const toValue = state && sortable?.[state.sortBy];

      return toValue
        ? orderBy((sorted: Sorted) => toValue(toItem(sorted)), state.orderBy)(list)
        : list;
    };

    const getRows = () => {
      const rows = [...content, ...Children.toArray(renderRow && items.map(renderRow))].filter(
        (row) => isElementOf(row, TableRow),
      );

      return sortable
        ? sort(
            rows.filter(({ props }) => props.sortItem),
            ({ props }) => props.sortItem as unknown as Item,
          )
        : rows;
    };

    const rows = virtual ? [] : getRows();
    const isEmpty = (virtual ? items : rows).length === 0;
    const head = content.find((child) => isElementOf(child, TableHead));
    const nowrap = Boolean(head?.props.nowrap);

    return (
      <div
        id={id}
        className={cssNames("Table flex column", className, {
          ...flags,
          sortable: Boolean(sortable),
          virtual,
        })}
      >
        <SortContext value={sortable && { state: sorting, nowrap }}>{head}</SortContext>
        {isEmpty && noItems}
        <InParts items={rows}>{(row) => row}</InParts>
        {virtual && !(isEmpty && noItems) && (
          <VirtualList
            className={className}
            items={sort(items, (item) => item)}
            rowHeights={items.map(() => lineHeight + 2 * rowPadding)}
            fixedHeight={virtualHeight}
            getRow={expectDefined(getTableRow, "A virtual table needs getTableRow.")}
            getRowId={expectDefined(getRowId, "A virtual table needs getRowId.")}
          />
        )}
        {innerElement}
      </div>
    );
  },
) as <Item extends object>(props: TableProps<Item>) => ReactElement;
