/** In pixels, as all below. A scroll bar may lie below the rows. */
const headerHeight = 47;
const rowSpacing = 16;

/** How the user has resized a table, and what tells that he does so. */
export type TableResize = {
  /** Nothing as long as the table has the height that it takes by itself. */
  readonly height: number | undefined;
  readonly onResize: (height: number) => void;
  readonly onResizeEnd: () => void;
  readonly onReset: () => void;
};

export type TableSizing = {
  readonly rowSize: number;
  readonly oneRowHeight: number;
  readonly allRowsHeight: number | undefined;
  readonly chosenHeight: number | undefined;
  readonly fitsRows: boolean;
  readonly cappedHeight: number | undefined;
  /** Nothing for a table that fills its panel. */
  readonly shownHeight: number | undefined;
};

/** The height that a table has: as chosen, else that of its rows as far as these may go. */
export const getTableSizing = ({
  lineHeight,
  rowCount,
  maxRows,
  resize,
}: {
  readonly lineHeight: number;
  /** Nothing until the rows are there. */
  readonly rowCount: number | undefined;
  readonly maxRows: number | undefined;
  readonly resize: Pick<TableResize, "height"> | undefined;
}): TableSizing => {
  const rowSize = lineHeight + rowSpacing;
  const getHeight = (rows: number) => headerHeight + rows * rowSize;
  const oneRowHeight = getHeight(1);
  const allRowsHeight =
    rowCount === undefined ? undefined : Math.max(oneRowHeight, getHeight(rowCount));
  const chosenHeight =
    resize?.height === undefined ? undefined : Math.max(resize.height, oneRowHeight);
  const cappedHeight = maxRows === undefined ? undefined : getHeight(maxRows);
  const fitsRows =
    chosenHeight === undefined &&
    maxRows !== undefined &&
    rowCount !== undefined &&
    rowCount <= maxRows;

  return {
    rowSize,
    oneRowHeight,
    allRowsHeight,
    chosenHeight,
    fitsRows,
    cappedHeight,
    shownHeight: chosenHeight ?? (fitsRows ? allRowsHeight : cappedHeight),
  };
};
