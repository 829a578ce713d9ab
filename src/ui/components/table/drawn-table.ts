import type { RefObject } from "react";
import { type AnyColumn, isDraggable } from "./columns.ts";
import type { GetSortValue } from "./contracts.ts";
import { startsDescending } from "./sort-rows.ts";
import type { OnTableStateChange } from "./table-state.ts";

/**
 * The props that a table was drawn with last. Its parts are given a reference to this, so that they need not be
 * drawn again for a new handler.
 */
export type DrawnTable<Row = never> = {
  readonly element: RefObject<HTMLElement | null>;
  readonly head: RefObject<HTMLElement | null>;
  readonly columns: readonly AnyColumn[];
  readonly data: readonly unknown[];
  readonly onStateChange: OnTableStateChange;
  readonly onRowClick: ((row: Row) => void) | undefined;
};

/** Sorts by a column, at the next click the other way round, and then no more. */
export const toggleSorting = (
  { data, onStateChange }: DrawnTable,
  { id, accessorFn }: AnyColumn,
): void =>
  onStateChange((state) => {
    const first = accessorFn ? startsDescending(data, accessorFn as GetSortValue<unknown>) : false;
    const current = state.sorting.find((sort) => sort.id === id);
    const next = current ? !current.desc : first;

    return { ...state, sorting: current && next === first ? [] : [{ id, desc: next }] };
  });

/** Puts a column in the place of another. */
export const moveColumn = (
  { columns, onStateChange }: DrawnTable,
  movedId: string,
  target: AnyColumn,
): void => {
  const ids = columns.filter(isDraggable).map(({ id }) => id);

  onStateChange((state) => ({
    ...state,
    columnOrder: ids.filter((id) => id !== movedId).toSpliced(ids.indexOf(target.id), 0, movedId),
  }));
};
