import { isEqual } from "es-toolkit";
import type { IObservableValue } from "mobx";
import { runInAction } from "mobx";
import { observer } from "mobx-react";
import { type MouseEvent, type ReactElement, type ReactNode, useMemo, useRef } from "react";
import { useDi } from "#core/container/components/use-inject.ts";
import { Div } from "#ui/elements/elements.ts";
import { type ColumnDefinition, getFillingColumnId, orderColumns } from "./columns.ts";
import { type AnyTableKind, tableScrollOffsetInjectionToken } from "./contracts.ts";
import type { DrawnTable } from "./drawn-table.ts";
import { Head } from "./head.tsx";
import { type RowOptions, Rows } from "./rows.tsx";
import { keepOrder, sortRows } from "./sort-rows.ts";
import { type OnTableStateChange, type TableState, useOnStateChangeFor } from "./table-state.ts";
import { type Aim, useAim } from "./use-aim.ts";
import { useColumnWidths } from "./use-column-widths.ts";
import { useColumnsInView } from "./use-columns-in-view.ts";

export type TableProps<Row, Param = undefined> = Pick<
  RowOptions<Row, Param>,
  "rowClassName" | "rowDropDownMenu" | "customizeTableRowProps"
> & {
  /** Made by `tableId`, or the kind of a declared table. */
  readonly id: AnyTableKind;
  readonly param?: Param;
  /** Rows are drawn again with their columns, so the list should stay the same one. */
  readonly columns: readonly ColumnDefinition<Row, Param>[];
  readonly data: readonly Row[];
  readonly getRowId: (row: Row) => string;
  readonly state: TableState;
  readonly onStateChange: OnTableStateChange;
  /** In pixels, by index. */
  readonly rowHeights?: readonly number[] | undefined;
  /** The column that takes the free width: "name", unless given. */
  readonly resizableColumnId?: string | undefined;
  readonly onRowClick?: ((row: Row) => void) | undefined;
  readonly rowsAreActivatable?: boolean | undefined;
  readonly selectedItemId?: string | undefined;
  /** Shows where there are no rows. */
  readonly noItems?: ReactNode;
  /** Lies over the rows, in the corner below them. */
  readonly innerElement?: ReactNode;
  /** As high as its rows, in place of as high as there is room. */
  readonly fitsRows?: boolean | undefined;
  /** The user can move and resize the columns, unless it is false. */
  readonly configurable?: boolean | undefined;
  readonly headClassName?: string | undefined;
  readonly bodyClassName?: string | undefined;
};

/** Draws any number of rows, in columns that the user sorts by and arranges. */
export const Table = <Row, Param = undefined>({
  id,
  param: givenParam,
  columns: givenColumns,
  data,
  getRowId,
  state,
  onStateChange,
  rowHeights,
  resizableColumnId,
  onRowClick,
  rowsAreActivatable = true,
  selectedItemId,
  noItems,
  innerElement,
  fitsRows,
  configurable = true,
  headClassName,
  bodyClassName,
  ...rowOptions
}: TableProps<Row, Param>) => {
  const param = useSame(givenParam as Param);
  const scrollOffset = useScrollOffset(id, param);
  const aim = useAim();
  const rows = useSortedRows(data, givenColumns, state.sorting, getRowId, aim);
  const columns = useMemo(
    () =>
      orderColumns(givenColumns, state.columnOrder).map((column) =>
        configurable ? column : { ...column, enableResizing: false, enableDragging: false },
      ),
    [givenColumns, state.columnOrder, configurable],
  );

  const element = useRef<HTMLDivElement>(null);
  const head = useRef<HTMLDivElement>(null);
  const drawn = useRef<DrawnTable<Row>>(null as never);
  drawn.current = { element, head, columns, data, onStateChange, onRowClick };

  const inView = useColumnsInView(element, head, columns);
  const drawnColumns = useMemo(
    () =>
      columns
        .map((column, index) => ({ ...column, place: inView && index + 1 }))
        .filter(
          ({ id, meta }) => !inView || id === "name" || meta?.takeOverControl || inView.has(id),
        ),
    [columns, inView],
  );

  const widths = useColumnWidths(
    element,
    columns,
    getFillingColumnId(columns, resizableColumnId),
    state,
    onStateChange,
  );

  return (
    <Div $className={["DataTable", { fitsRows }]}>
      <Div
        $ref={element}
        role="table"
        tabIndex={-1}
        aria-rowcount={rows.length}
        $className={["DataTableBody", bodyClassName]}
        $style={widths}
        onScroll={({ currentTarget }) => scrollOffset?.setCurrentOffset(currentTarget.scrollTop)}
        onMouseOver={tellCutText}
      >
        <Head
          ref={head}
          className={headClassName}
          drawn={drawn}
          tableId={id}
          param={param}
          columns={columns}
          sorting={state.sorting}
        />
        {rows.length === 0 && noItems && (
          <Div role="row" $displayContents>
            <Div role="cell" $displayContents>
              {noItems}
            </Div>
          </Div>
        )}
        <Rows
          {...rowOptions}
          drawn={drawn}
          param={param}
          columns={drawnColumns}
          rows={rows}
          getRowId={getRowId}
          rowHeights={rowHeights}
          selectedItemId={selectedItemId}
          isActivatable={rowsAreActivatable && onRowClick !== undefined}
          getInitialOffset={() => scrollOffset?.getCurrentOffset() ?? 0}
          aim={aim}
        />
      </Div>
      <div className="DataTableCorner">{innerElement}</div>
    </Div>
  );
};

/** A text that does not fit its cell can be read under the pointer. */
const tellCutText = ({ target }: MouseEvent) => {
  const cell = (target as Element).closest<HTMLElement>(".DataTableCell");

  if (cell) {
    cell.title = cell.scrollWidth > cell.clientWidth ? (cell.textContent ?? "") : "";
  }
};

/** A table whose state lives in a box, as that of a list does which keeps it for the next start. */
export const TableView = observer(
  <Row, Param = undefined>({
    state,
    ...props
  }: Omit<TableProps<Row, Param>, "state" | "onStateChange"> & {
    readonly state: IObservableValue<TableState>;
  }) => {
    const current = state.get();
    const onStateChange = useOnStateChangeFor(current, (next) =>
      runInAction(() => state.set(next)),
    );

    return <Table {...props} state={current} onStateChange={onStateChange} />;
  },
) as <Row, Param = undefined>(
  props: Omit<TableProps<Row, Param>, "state" | "onStateChange"> & {
    readonly state: IObservableValue<TableState>;
  },
) => ReactElement;

/** Keeps the first of equal values, as callers write their parameters anew at every rendering. */
const useSame = <Value,>(value: Value): Value => {
  const kept = useRef(value);

  if (!isEqual(kept.current, value)) {
    kept.current = value;
  }

  return kept.current;
};

const useSortedRows = <Row,>(
  data: readonly Row[],
  columns: readonly ColumnDefinition<Row, never>[],
  [sort]: TableState["sorting"],
  getRowId: (row: Row) => string,
  aim: Aim,
) => {
  const getValue = columns.find(({ id }) => id === sort?.id)?.accessorFn;
  const isDescending = sort?.desc ?? false;
  const earlier = useRef({ rows: data, getValue, isDescending });

  const rows = useMemo(() => {
    if (!getValue) {
      return data;
    }

    const { current } = earlier;
    const sorted = sortRows(data, getValue, isDescending, current.rows);
    const isSameOrder = current.getValue === getValue && current.isDescending === isDescending;

    if (!isSameOrder || !aim.isTaken()) {
      return sorted;
    }

    aim.redrawAfterwards();

    return keepOrder(sorted, current.rows, getRowId);
  }, [data, getValue, isDescending, aim]);
  earlier.current = { rows, getValue, isDescending };

  return rows;
};

const useScrollOffset = (id: AnyTableKind, param: unknown) => {
  const di = useDi();

  return useMemo(
    () => di.injectMany(tableScrollOffsetInjectionToken.for(id), param as never)[0],
    [di, id, param],
  );
};
