import { range } from "es-toolkit";

const rowOf = (node: Node | null) =>
  (node instanceof Element ? node : node?.parentElement)?.closest<HTMLElement>("[data-row]");

/** A click with the Shift key may select a long list from end to end. To draw it all would hold up the page. */
const mostRows = 300;

/** The places of the rows that text is selected in, from the first to the last. None where there are very many. */
export const findSelectedRows = (
  holder: HTMLElement | null,
  findIndex: (rowId: string | undefined) => number,
): readonly number[] => {
  const selection = getSelection();

  if (!selection || selection.isCollapsed) {
    return [];
  }

  const ends = [selection.anchorNode, selection.focusNode]
    .map(rowOf)
    .flatMap((row) => (row && holder?.contains(row) ? findIndex(row.dataset.row) : []))
    .filter((index) => index !== -1);

  if (ends.length === 0) {
    return [];
  }

  const places = range(Math.min(...ends), Math.max(...ends) + 1);

  return places.length > mostRows ? [] : places;
};
