/** Lays out rows for a text in which all letters are equally wide, such as a log. */
export const getTableWithEqualColumnWidths = (rows: readonly (readonly string[])[]): string => {
  const widths: number[] = [];

  for (const row of rows) {
    for (const [column, cell] of row.entries()) {
      widths[column] = Math.max(widths[column] ?? 0, cell.length);
    }
  }

  return rows
    .map((row) => row.map((cell, column) => cell.padEnd(widths[column] ?? 0)).join("\t"))
    .join("\n");
};
