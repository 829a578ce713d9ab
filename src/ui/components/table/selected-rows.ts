import { range } from "es-toolkit";

const rowOf = (node: Node | null) =>
  (node instanceof Element ? node : node?.parentElement)?.closest<HTMLElement>("[data-row]");

/** The places of the rows that text is selected in, from the first to the last. */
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

  return ends.length > 0 ? range(Math.min(...ends), Math.max(...ends) + 1) : [];
};
