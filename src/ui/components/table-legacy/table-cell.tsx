/*
 * Draws one cell, of a head or of a row. Inside a SortContext, a cell with a sortBy key becomes a
 * sort button: a click changes the shared state through toggleSort, and the observer redraws the
 * cell with its new icon and aria-sort. Elsewhere it is a plain cell, clickable only if the caller
 * passes a handler.
 */
import { observer } from "mobx-react";
import { type ComponentProps, type ReactNode, use } from "react";
import { Icon } from "#ui/components/icons/icon.tsx";
import { ClickableDiv } from "#ui/elements/elements.ts";
import { SortContext, toggleSort } from "./sorting.ts";

/** What cells of larger tables take besides. */
type PropsOfOtherTables = {
  /**
   * These props are accepted but taken out before the rest is spread, so they don't reach the
   * element.
   */
  readonly showWithColumn?: string | undefined;
  readonly minSize?: number | undefined;
  readonly maxSize?: number | undefined;
  readonly enableDragging?: boolean | undefined;
  readonly enableSorting?: boolean | undefined;
  readonly enableResizing?: boolean | undefined;
};

export type TableCellProps = Omit<ComponentProps<typeof ClickableDiv>, "title"> &
  PropsOfOtherTables & {
    /** In the head: the key that a click sorts by. */
    readonly sortBy?: string | undefined;
    /**
     * Replaces the children when given. The title of the element is omitted above because this one
     * can be any node.
     */
    readonly title?: ReactNode;
    readonly scrollable?: boolean | undefined;
  };

export const TableCell = observer(
  ({
    sortBy,
    title,
    scrollable,
    showWithColumn: _showWithColumn,
    minSize: _minSize,
    maxSize: _maxSize,
    enableDragging: _enableDragging,
    enableSorting: _enableSorting,
    enableResizing: _enableResizing,
    $onClick,
    $className,
    children,
    ...props
  }: TableCellProps) => {
    // Table provides this around its head only, so cells in rows get neither a state nor nowrap
    // from it.
    const { state, nowrap } = use(SortContext) ?? {};
    const sort = state?.get();
    // A state whose key is "" matches no column, yet it is defined, so sortable heads show their
    // dimmed icons.
    const isSorted = sort !== undefined && sort.sortBy === sortBy;
    const isAscending = isSorted && sort.orderBy === "asc";
    const content = title ?? children;

    return (
      <ClickableDiv
        $textSelectable
        {...props}
        {...(state && sortBy
          ? {
              "aria-sort": isSorted ? (isAscending ? "ascending" : "descending") : undefined,
              // Replaces the handler of the caller, so it has to call that one itself, before the
              // order changes.
              $onClick: (details) => {
                if ($onClick) {
                  $onClick(details);
                }

                toggleSort(state, sortBy);
              },
            }
          : $onClick && { $onClick })}
        $className={["TableCell", { scrollable, nowrap, sorting: state && sortBy }, $className]}
      >
        {nowrap ? <div className="content">{content}</div> : content}
        {sort && sortBy && (
          <Icon
            material={isAscending ? "arrow_drop_up" : "arrow_drop_down"}
            $className={["sortIcon", { enabled: isSorted }]}
          />
        )}
      </ClickableDiv>
    );
  },
);
