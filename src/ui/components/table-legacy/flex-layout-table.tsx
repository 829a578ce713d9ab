import { observable } from "mobx";
import { type ComponentType, type ReactNode, useState } from "react";
import type { SortState } from "./sorting.ts";
import { Table, TableHead, TableRow } from "./table.tsx";
import { TableCell } from "./table-cell.tsx";

type Value = string | number | undefined;

export type FlexLayoutColumn<Row> = {
  readonly Header: ReactNode;
  /** The name of a field, or a function of the row and an id for the column. */
  readonly accessor: (keyof Row & string) | ((row: Row) => Value);
  readonly id?: string | undefined;
  readonly Cell?:
    | ComponentType<{ readonly value: Value; readonly row: { readonly original: Row } }>
    | undefined;
  /** In pixels. Columns share the rest in proportion to it. */
  readonly width?: number | undefined;
  readonly minWidth?: number | undefined;
  readonly disableSortBy?: boolean | undefined;
};

/** A small table as extensions of older versions describe it: by its columns. */
export const FlexLayoutTable = <Row extends object>({
  columns,
  data,
  headless = false,
}: {
  readonly columns: readonly FlexLayoutColumn<Row>[];
  readonly data: readonly Row[];
  readonly headless?: boolean | undefined;
}) => {
  // By nothing yet, which shows by what they can be sorted.
  const [sortByState] = useState(() =>
    observable.box<SortState | undefined>({ sortBy: "", orderBy: "asc" }, { deep: false }),
  );
  const cells = columns.map(({ accessor, width = 100, minWidth = 20, ...column }) => ({
    ...column,
    id: column.id ?? String(accessor),
    className: typeof accessor === "function" ? undefined : accessor,
    read: (row: Row) => (typeof accessor === "function" ? accessor(row) : row[accessor]) as Value,
    style: { flex: `${width} 0 ${width}px`, minWidth },
  }));

  return (
    <Table
      items={data}
      sortByState={sortByState}
      sortable={Object.fromEntries(
        cells.filter((cell) => !cell.disableSortBy).map(({ id, read }) => [id, read]),
      )}
      renderRow={(row) => (
        <TableRow key={data.indexOf(row)} sortItem={row}>
          {cells.map(({ id, className, read, style, Cell }) => (
            <TableCell key={id} $className={className} style={style}>
              {Cell ? <Cell value={read(row)} row={{ original: row }} /> : read(row)}
            </TableCell>
          ))}
        </TableRow>
      )}
    >
      {!headless && (
        <TableHead>
          {cells.map(({ id, style, Header, disableSortBy }) => (
            <TableCell key={id} style={style} sortBy={disableSortBy ? undefined : id}>
              {Header}
            </TableCell>
          ))}
        </TableHead>
      )}
    </Table>
  );
};
