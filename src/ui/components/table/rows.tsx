import { defaultRangeExtractor } from "@tanstack/react-virtual";
import { union } from "es-toolkit";
import { observer } from "mobx-react";
import {
  type ComponentProps,
  type FocusEvent,
  type KeyboardEvent,
  type ReactElement,
  type RefObject,
  useLayoutEffect,
  useRef,
} from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { hasModifier } from "#core/utilities/page/triggers.ts";
import { cssNames } from "#core/utilities/texts/css-names.ts";
import type { DropDownMenuSpec } from "#ui/components/drop-down-menu/contracts.ts";
import { useVirtualizerInjectionToken } from "#ui/components/virtual-lists/contracts.ts";
import { ClickableDiv, Div } from "#ui/elements/elements.ts";
import type { ColumnDefinition } from "./columns.ts";
import type { DrawnTable } from "./drawn-table.ts";
import { findSelectedRows } from "./selected-rows.ts";
import type { Aim } from "./use-aim.ts";
import { defaultRowHeight, useRowInUse } from "./use-row-in-use.ts";

/** A column with its place among all, from 1, where only some are drawn. */
type DrawnColumn<Row, Param> = ColumnDefinition<Row, Param> & {
  readonly place?: number | undefined;
};

/** The options that all rows have in common. */
export type RowOptions<Row, Param> = {
  readonly drawn: RefObject<DrawnTable<Row>>;
  readonly param: Param;
  readonly columns: readonly DrawnColumn<Row, Param>[];
  readonly isActivatable: boolean;
  readonly rowClassName?: string | undefined;
  readonly rowDropDownMenu?: ((row: Row) => DropDownMenuSpec | undefined) | undefined;
  /** Further props of the row's element. */
  readonly customizeTableRowProps?:
    | ((row: Row) => ComponentProps<typeof ClickableDiv> & { readonly disabled?: boolean })
    | undefined;
};

type RowsProps<Row, Param> = RowOptions<Row, Param> & {
  readonly rows: readonly Row[];
  readonly getRowId: (row: Row) => string;
  readonly rowHeights: readonly number[] | undefined;
  readonly selectedItemId: string | undefined;
  readonly getInitialOffset: () => number;
  readonly aim: Aim;
};

/** Draws the rows that are in view, a few around them, and those that text is selected in: it would be so no longer. */
export const Rows = <Row, Param>({
  rows,
  getRowId,
  rowHeights,
  selectedItemId,
  getInitialOffset,
  aim,
  ...options
}: RowsProps<Row, Param>) => {
  const holder = useRef<HTMLDivElement>(null);
  const virtualizer = useInject(useVirtualizerInjectionToken)({
    count: rows.length,
    getScrollElement: () => holder.current?.parentElement ?? null,
    estimateSize: (index) => rowHeights?.[index] ?? defaultRowHeight,
    initialOffset: getInitialOffset,
    overscan: 5,
    rangeExtractor: (range) => {
      const selected = findSelectedRows(holder.current, (id) =>
        rows.findIndex((row) => getRowId(row) === id),
      );

      return union(defaultRangeExtractor(range), selected).sort((one, other) => one - other);
    },
  });
  useRowInUse({ holder, virtualizer, rows, getRowId, aim });
  const items = virtualizer.getVirtualItems();

  useLayoutEffect(() => virtualizer.measure(), [virtualizer, rowHeights]);
  const { focusRow, ...focusHandlers } = useFocusOfScrolledRow(holder, (id) =>
    rows.some((row) => getRowId(row) === id),
  );

  const moveFocusToEnd = (event: KeyboardEvent) => {
    const index = { Home: 0, End: rows.length - 1 }[event.key];
    const row = index !== undefined && rows[index];

    if (row && (event.target as HTMLElement).dataset.row !== undefined && !hasModifier(event)) {
      event.preventDefault();
      virtualizer.scrollToIndex(index);
      focusRow(getRowId(row));
    }
  };

  return (
    <div
      ref={holder}
      className="DataTableRows"
      style={{ height: virtualizer.getTotalSize() }}
      {...aim.handlers}
    >
      <Div
        role="rowgroup"
        // Unlike a transform, it leaves each row where it is, so that only new ones are painted.
        style={{ paddingTop: items[0]?.start ?? 0 }}
        onKeyDown={(event) => {
          moveFocus(event);
          moveFocusToEnd(event);
        }}
        {...focusHandlers}
      >
        {items.map(({ index, size, start }, place) => {
          const row = rows[index] as Row;
          const id = getRowId(row);
          const gap = start - (items[place - 1]?.end ?? start);

          return (
            <TableRow
              key={id}
              id={id}
              row={row}
              height={size}
              gap={gap}
              isSelected={id === selectedItemId}
              {...options}
            />
          );
        })}
      </Div>
    </div>
  );
};

/** While the row that has the focus is scrolled out of view, the table has it in its place. */
const useFocusOfScrolledRow = (
  holder: RefObject<HTMLElement | null>,
  isThere: (rowId: string) => boolean,
) => {
  const focusedId = useRef<string>(undefined);

  useLayoutEffect(() => {
    const { current: id } = focusedId;
    const table = holder.current?.parentElement;
    const { activeElement } = document;

    if (
      id === undefined ||
      !table ||
      ![document.body, table].includes(activeElement as HTMLElement)
    ) {
      return;
    }

    const row = table.querySelector<HTMLElement>(`[data-row="${CSS.escape(id)}"]`);

    if (row || isThere(id)) {
      (row ?? table).focus({ preventScroll: true });
    }
  });

  return {
    /** At once, or as soon as it is drawn. */
    focusRow: (id: string) => {
      const table = holder.current?.parentElement;
      const row = table?.querySelector<HTMLElement>(`[data-row="${CSS.escape(id)}"]`);
      (row ?? table)?.focus({ preventScroll: true });
      focusedId.current = id;
    },
    onFocus: ({ target }: FocusEvent) => {
      focusedId.current = target.closest<HTMLElement>("[data-row]")?.dataset.row;
    },
    // Is not called for a row that goes.
    onBlur: () => {
      focusedId.current = undefined;
    },
  };
};

/** The arrow keys lead from row to row. */
const moveFocus = (event: KeyboardEvent) => {
  const row = event.target as HTMLElement;
  const next = { ArrowDown: row.nextElementSibling, ArrowUp: row.previousElementSibling }[
    event.key
  ];

  if (row.dataset.row !== undefined && next instanceof HTMLElement && !hasModifier(event)) {
    event.preventDefault();
    next.focus();
  }
};

type RowProps<Row, Param> = RowOptions<Row, Param> & {
  readonly id: string;
  readonly row: Row;
  readonly height: number;
  /** The room for rows before it that are not drawn. */
  readonly gap: number;
  readonly isSelected: boolean;
};

/** Is drawn again only when its own row changes, or what its cells read. */
const TableRow = observer(
  <Row, Param>({
    drawn,
    id,
    row,
    param,
    columns,
    height,
    gap,
    isSelected,
    isActivatable,
    rowClassName,
    rowDropDownMenu,
    customizeTableRowProps,
  }: RowProps<Row, Param>) => {
    const { disabled, ...props } = customizeTableRowProps?.(row) ?? {};

    return (
      <ClickableDiv
        role="row"
        data-row={id}
        data-selected={isSelected}
        aria-selected={isSelected}
        style={{ height, marginTop: gap }}
        $textSelectable
        $disabled={disabled}
        $dropDownMenu={rowDropDownMenu?.(row)}
        {...(isActivatable && { $onClick: () => drawn.current.onRowClick?.(row) })}
        {...props}
        $className={["DataTableRow", rowClassName, props.$className]}
      >
        {columns.map((column) => (
          <Cell key={column.id} column={column} row={row} param={param} />
        ))}
      </ClickableDiv>
    );
  },
) as <Row, Param>(props: RowProps<Row, Param>) => ReactElement;

const Cell = <Row, Param>({
  column: { id, place, renderValue, meta },
  row,
  param,
}: {
  readonly column: DrawnColumn<Row, Param>;
  readonly row: Row;
  readonly param: Param;
}) => {
  const props = {
    role: "cell",
    className: cssNames("DataTableCell", { pinned: meta?.takeOverControl }),
    "data-column-id": id,
    ...(place !== undefined && { style: { gridColumn: place } }),
  };
  const $onClick = meta?.$onClickFor?.(row);

  return $onClick ? (
    <ClickableDiv {...props} $onClick={$onClick}>
      {renderValue(row, param)}
    </ClickableDiv>
  ) : (
    // Most of what a list draws is cells, and plain ones take a fraction of the time.
    <div {...props}>{renderValue(row, param)}</div>
  );
};
