import type { ComponentType, ReactNode } from "react";
import type { ClickHandler } from "#ui/elements/plugins/click.ts";
import type { GetSortValue } from "./contracts.ts";
import type { TableState } from "./table-state.ts";

/** A column as `Table` draws it. */
export type ColumnDefinition<Row, Param = undefined> = {
  readonly id: string;
  readonly header?: string | ComponentType | undefined;
  readonly renderValue: (row: Row, param: Param) => ReactNode;
  /** What rows are sorted by once the user clicks on the header. */
  readonly accessorFn?: GetSortValue<Row> | undefined;
  /** Widths are in pixels. */
  readonly size?: number | undefined;
  readonly minSize?: number | undefined;
  readonly maxSize?: number | undefined;
  readonly enableResizing?: boolean | undefined;
  readonly enableDragging?: boolean | undefined;
  readonly meta?:
    | {
        readonly $onClickFor?: ((row: Row) => ClickHandler | undefined) | undefined;
        /** The header stands by itself: nobody can sort, move or resize the column with it. */
        readonly takeOverControl?: boolean | undefined;
      }
    | undefined;
};

/** A column as far as its rows don't matter. */
export type AnyColumn = Omit<ColumnDefinition<never, never>, "renderValue">;

export const isDraggable = ({ enableDragging }: AnyColumn): boolean => enableDragging !== false;

/** Columns that can't be dragged keep their places, and the others follow the user's order around them. */
export const orderColumns = <Column extends AnyColumn>(
  columns: readonly Column[],
  order: readonly string[],
): readonly Column[] => {
  const placeOf = ({ id }: Column) => {
    const place = order.indexOf(id);

    return place === -1 ? order.length : place;
  };
  const dragged = columns
    .filter(isDraggable)
    .toSorted((one, other) => placeOf(one) - placeOf(other))
    .values();

  return columns.map((column) => (isDraggable(column) ? (dragged.next().value ?? column) : column));
};

const defaultSize = 150;
const defaultMinimum = 50;

/** Keeps a width within the bounds of its column. */
export const getWidth = (
  { size = defaultSize, minSize = Math.min(size, defaultMinimum), maxSize = Infinity }: AnyColumn,
  wanted = size,
): number => Math.min(Math.max(wanted, minSize), maxSize);

/** The column that takes the free width, if there is one. */
export const getFillingColumnId = (
  columns: readonly AnyColumn[],
  resizableColumnId = "name",
): string | undefined => columns.find(({ id }) => id === resizableColumnId)?.id;

type Widths = Pick<TableState, "columnSizing" | "extraInfo">;

export type Tracks = {
  readonly tracks: readonly string[];
  readonly width: number;
  readonly nameWidth: number;
};

/** The tracks of a grid for all columns, and the least width of the table that they need. */
export const getTracks = (
  columns: readonly AnyColumn[],
  { columnSizing, extraInfo }: Widths,
  fillingColumnId?: string,
): Tracks => {
  const { userResizedColumnsManually, resizedColumnIds = [] } = extraInfo;
  const sized = columns.map((column) => {
    const { id, minSize = defaultMinimum, enableResizing } = column;

    if (userResizedColumnsManually || resizedColumnIds.includes(id)) {
      const width = getWidth(column, columnSizing[id]);

      return { width, track: `${width}px` };
    }

    if (fillingColumnId && id !== fillingColumnId) {
      const width = getWidth(column);

      return { width, track: `${width}px` };
    }

    const width = fillingColumnId || enableResizing === false ? getWidth(column) : minSize;

    return { width, track: enableResizing === false ? `${width}px` : `minmax(${width}px, 1fr)` };
  });

  return {
    tracks: sized.map(({ track }) => track),
    width: sized.reduce((sum, { width }) => sum + width, 0),
    nameWidth: sized[columns.findIndex(({ id }) => id === "name")]?.width ?? 0,
  };
};
