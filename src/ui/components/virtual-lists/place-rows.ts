/** How far the rows of a list are moved up in their box, in pixels: less than nothing where there is room above them. */
export const getOffsetOfRows = (box: HTMLElement, rows: HTMLElement): number =>
  box.scrollTop - (Number.parseFloat(rows.style.marginTop) || 0);

/** Scrolls a box to its rows. Where it can't be scrolled that far, as with few rows, these are moved themselves. */
export const placeRows = (box: HTMLElement, rows: HTMLElement, offset: number): void => {
  putRowsBack(rows);
  box.scrollTop = offset;
  const rest = box.scrollTop - offset;

  if (rest !== 0) {
    // The box can still be scrolled as far as before.
    rows.style.minHeight = `${rows.offsetHeight - rest}px`;
    rows.style.marginTop = `${rest}px`;
  }
};

/** Ends that rows are moved themselves. */
export const putRowsBack = ({ style }: HTMLElement): void => {
  style.removeProperty("min-height");
  style.removeProperty("margin-top");
};
