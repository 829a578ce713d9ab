import { observer } from "mobx-react";
import { type ComponentProps, type ReactNode, use } from "react";
import { Icon } from "#ui/components/icons/icon.tsx";
import { ClickableDiv } from "#ui/elements/elements.ts";
import { SortContext, toggleSort } from "./sorting.ts";

export type TableCellProps = Omit<ComponentProps<typeof ClickableDiv>, "title"> & {
  /** In the head: the key that a click sorts by. */
  readonly sortBy?: string | undefined;
  readonly title?: ReactNode;
  readonly scrollable?: boolean | undefined;
};

export const TableCell = observer(
  ({ sortBy, title, scrollable, $onClick, $className, children, ...props }: TableCellProps) => {
    const sorting = use(SortContext);
    const sort = sorting?.get();
    const isSorted = sort !== undefined && sort.sortBy === sortBy;
    const isAscending = isSorted && sort.orderBy === "asc";

    return (
      <ClickableDiv
        $textSelectable
        {...props}
        {...(sorting && sortBy
          ? {
              "aria-sort": isSorted ? (isAscending ? "ascending" : "descending") : undefined,
              $onClick: (details) => {
                if ($onClick) {
                  $onClick(details);
                }

                toggleSort(sorting, sortBy);
              },
            }
          : $onClick && { $onClick })}
        $className={["TableCell", { scrollable, sorting: sorting && sortBy }, $className]}
      >
        {title ?? children}
        {sort && sortBy && (
          <Icon
            material={isAscending ? "arrow_drop_up" : "arrow_drop_down"}
            className="sortIcon"
            $faded={!isSorted}
          />
        )}
      </ClickableDiv>
    );
  },
);
