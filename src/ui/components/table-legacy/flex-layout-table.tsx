import type { ComponentType, ReactNode } from "react";
import { Table, TableHead, TableRow } from "./table.tsx";
import { TableCell } from "./table-cell.tsx";

type Value = string | number | undefined;

export type FlexLayoutColumn<Row> = {
  readonly Header: ReactNode;
  /** The name of a field, or a function of the row and an id for the column. */
  readonly accessor: (keyof Row & string) | ((row: Row) => Value);
  readonly id?: string | undefined;
  readonly Cell?: ComponentType<{ readonly value: Value; readonly row: Row }> | undefined;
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
  const cells = columns.map(({ accessor, width = 100, minWidth = 20, ...column }) => ({
    ...column,
    id: column.id ?? String(accessor),
    read: (row: Row) => (typeof accessor === "function" ? accessor(row) : row[accessor]) as Value,
    style: { flex: `${width} 0 ${width}px`, minWidth },
  }));

  return (
    <Table
      items={data}
      sortable={Object.fromEntries(
        cells.filter((cell) => !cell.disableSortBy).map(({ id, read }) => [id, read]),
      )}
      renderRow={(row) => (
        <TableRow key={data.indexOf(row)} sortItem={row}>
          {cells.map(({ id, read, style, Cell }) => (
            <TableCell key={id} style={style}>
              {Cell ? <Cell value={read(row)} row={row} /> : read(row)}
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
