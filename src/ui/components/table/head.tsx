/*
 * Draws the heading row of a table and turns clicks, drags and pointer presses on it into changes
 * of the table's state. The handlers read the table's latest props from a shared reference at the
 * moment of the event, and a changed order or sorting comes back as new props.
 */
import { observer } from "mobx-react";
import { memo, type Ref, type RefObject, useState } from "react";
import { useDi } from "#core/container/components/use-inject.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { isString } from "#core/utilities/values/guards.ts";
import { ArrowDownwardIcon, ArrowUpwardIcon } from "#ui/components/icons/named-icons.tsx";
import { takesClicksAround } from "#ui/elements/clicks-around.ts";
import { getDraggableContext } from "#ui/elements/drag/dragged-items.ts";
import { ClickableDiv, Div } from "#ui/elements/elements.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import { type AnyColumn, isDraggable } from "./columns.ts";
import { type AnyTableKind, columnHeaderIconInjectionToken } from "./contracts.ts";
import { type DrawnTable, moveColumn, toggleSorting } from "./drawn-table.ts";
import { fitColumnToContent, resizeColumn } from "./resize-columns.ts";
import type { TableState } from "./table-state.ts";

type HeadProps = {
  /**
   * Read in handlers only: a change of its content doesn't draw the head again, so whatever is
   * shown has to be a prop of its own.
   */
  readonly drawn: RefObject<DrawnTable>;
  readonly tableId: AnyTableKind;
  readonly param: unknown;
  readonly columns: readonly AnyColumn[];
  readonly sorting: TableState["sorting"];
};

/**
 * Skips drawing while each prop is identical to the last one, so a new array of equal columns
 * draws the whole head again.
 */
export const Head = memo(
  ({
    ref,
    className,
    columns,
    ...props
  }: HeadProps & { readonly ref: Ref<HTMLDivElement>; readonly className: string | undefined }) => {
    // Each table has its own, so that no column lands in another.
    const [dragging] = useState(getDraggableContext<string>);

    // Resizing measures the head's children by the index of their column, so each column needs
    // exactly one direct child here, in the same order.
    return (
      <Div $ref={ref} role="row" $className={["DataTableHead", className]}>
        {columns.map((column) =>
          column.meta?.takeOverControl ? (
            <Div
              key={column.id}
              role="columnheader"
              $className="DataTableHeadCell DataTableHeadOwn pinned"
              data-column-id={column.id}
            >
              <Header column={column} />
            </Div>
          ) : (
            <HeadCell key={column.id} column={column} dragging={dragging} {...props} />
          ),
        )}
      </Div>
    );
  },
);

const Header = ({ column: { header: Content } }: { readonly column: AnyColumn }) =>
  !Content || isString(Content) ? Content : <Content />;

/**
 * Observes the computed icons, so a cell follows icons that come or go even while the memoized
 * head around it stays as it is.
 */
const HeadCell = observer(
  ({
    drawn,
    tableId,
    param,
    column,
    dragging,
    sorting,
  }: Omit<HeadProps, "columns"> & {
    readonly column: AnyColumn;
    readonly dragging: ReturnType<typeof getDraggableContext<string>>;
  }) => {
    const { id, accessorFn, enableResizing } = column;
    const sort = sorting.find((found) => found.id === id);
    const SortIcon = sort?.desc ? ArrowDownwardIcon : ArrowUpwardIcon;
    const icons = useDi()
      .inject(computedInjectManyInjectionToken)(
        columnHeaderIconInjectionToken.for(tableId).for(id),
        param as never,
      )
      .get();
    // Icons of the other position become null instead of being filtered out, so a key is the index
    // among all icons: for start, end, start, the first call uses 0 and 2.
    const getIcons = (wanted: "start" | "end") =>
      icons.map(({ position, Component }, index) =>
        position === wanted ? (
          <ContributionErrorBoundary
            key={index}
            surface="column-header-icon"
            id={`${tableId}:${id}`}
            Contribution={Component}
          />
        ) : null,
      );

    // The whole cell takes a drop, but only its content can be dragged, which leaves the separator
    // free for resizing. With the columns a, b, c, dropping a on c gives b, c, a, and dropping c
    // on a gives c, a, b.
    return (
      <Div
        role="columnheader"
        aria-sort={sort && (sort.desc ? "descending" : "ascending")}
        data-column-id={id}
        $className="DataTableHeadCell"
        {...(isDraggable(column) && {
          $droppable: dragging.droppable((moved) => moveColumn(drawn.current, moved, column)),
        })}
      >
        <Div
          $className="DataTableHeadContent"
          {...(isDraggable(column) && { $draggable: dragging.draggable(id) })}
        >
          {getIcons("start")}
          <ClickableDiv
            $className={["DataTableHeadText", accessorFn && takesClicksAround]}
            {...(accessorFn && { $onClick: () => toggleSorting(drawn.current, column) })}
          >
            <Header column={column} />
          </ClickableDiv>
          {sort && <SortIcon $size="s" $className="DataTableSortIcon" />}
          {getIcons("end")}
        </Div>
        {enableResizing !== false && (
          <Div
            role="separator"
            aria-orientation="vertical"
            $className="DataTableSeparator"
            onPointerDown={(event) => {
              // Otherwise the browser would drag the heading that comes to lie where the pointer was pressed.
              event.preventDefault();
              // Must run within the handler, since React sets currentTarget only for that time.
              // The props read here serve until the pointer is released. A column 120 wide,
              // pressed at 300 and pulled to 340, asks for 160, which getWidth may still adjust.
              resizeColumn(drawn.current, column, event);
            }}
            onDoubleClick={() => fitColumnToContent(drawn.current, column)}
          />
        )}
      </Div>
    );
  },
);
