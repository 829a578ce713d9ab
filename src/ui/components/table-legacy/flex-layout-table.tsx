import { type ComponentType, type ReactNode, useState } from "react";
import { Icon } from "#ui/components/icons/icon.tsx";
import { sortRows } from "#ui/components/table/sort-rows.ts";
import { Button, Table } from "#ui/elements/elements.ts";

type Value = string | number | undefined;

export type FlexLayoutColumn<Row> = {
  readonly Header: ReactNode;
  /** The name of a field, or a function of the row and a name for the column. */
  readonly accessor: (keyof Row & string) | ((row: Row) => Value);
  readonly id?: string | undefined;
  readonly Cell?: ComponentType<{ readonly value: Value; readonly row: Row }> | undefined;
  /** In pixels. */
  readonly width?: number | undefined;
  readonly minWidth?: number | undefined;
  readonly disableSortBy?: boolean | undefined;
};

/** A small table whose columns share the width. A click on a head sorts by it. */
export const FlexLayoutTable = <Row extends object>({
  columns,
  data,
  headless = false,
}: {
  readonly columns: readonly FlexLayoutColumn<Row>[];
  readonly data: readonly Row[];
  readonly headless?: boolean | undefined;
}) => {
  const [sorting, setSorting] = useState<{ readonly id: string; readonly isDescending: boolean }>();

  const read = (row: Row, { accessor }: FlexLayoutColumn<Row>) =>
    (typeof accessor === "function" ? accessor(row) : row[accessor]) as Value;
  const getId = ({ id, accessor }: FlexLayoutColumn<Row>) =>
    id ?? (typeof accessor === "string" ? accessor : "");
  const getStyle = ({ width = 100, minWidth = 20 }: FlexLayoutColumn<Row>) => ({
    width,
    minWidth,
  });

  const sorted = columns.find((column) => getId(column) === sorting?.id);
  const rows = sorted
    ? sortRows(data, (row: Row) => read(row, sorted), sorting?.isDescending ?? false)
    : data;

  /** Upwards, downwards, and then no more. */
  const toggle = (id: string) => {
    const isSorted = sorting?.id === id;
    setSorting(isSorted && sorting.isDescending ? undefined : { id, isDescending: isSorted });
  };

  return (
    <Table $width="full">
      <colgroup>
        {columns.map((column) => (
          <col key={getId(column)} style={getStyle(column)} />
        ))}
      </colgroup>
      {!headless && (
        <thead>
          <tr>
            {columns.map((column) => {
              const id = getId(column);

              return (
                <th key={id}>
                  {column.disableSortBy ? (
                    column.Header
                  ) : (
                    <Button $onClick={() => toggle(id)}>
                      {column.Header}
                      <Icon
                        small
                        material={
                          sorting?.id === id && !sorting.isDescending
                            ? "arrow_drop_up"
                            : "arrow_drop_down"
                        }
                        className={sorting?.id === id ? "" : "disabled"}
                      />
                    </Button>
                  )}
                </th>
              );
            })}
          </tr>
        </thead>
      )}
      <tbody>
        {rows.map((row, index) => (
          <tr key={index}>
            {columns.map((column) => {
              const value = read(row, column);
              const { Cell } = column;

              return <td key={getId(column)}>{Cell ? <Cell value={value} row={row} /> : value}</td>;
            })}
          </tr>
        ))}
      </tbody>
    </Table>
  );
};
