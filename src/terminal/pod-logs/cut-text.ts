import { getTextWidth, tabSize } from "./text-widths.ts";

/** In characters. A longer line is drawn in pieces, of which only those are in the page that the user sees. */
export const longestWholeLine = 5_000;

/** The pieces of a text, each as long as fits into so many columns. */
export type TextPieces = {
  readonly count: number;
  /** Where a piece begins. After the last, it is the text's end. */
  readonly getStart: (piece: number) => number;
  readonly findPiece: (position: number) => number;
};

export const cutText = (text: string, columns: number): TextPieces => {
  if (/^[\x20-\x7e]*$/.test(text)) {
    return {
      count: Math.max(1, Math.ceil(text.length / columns)),
      getStart: (piece) => Math.min(piece * columns, text.length),
      findPiece: (position) => Math.floor(position / columns),
    };
  }

  const starts = [0];
  let position = 0;
  let column = 0;

  for (const character of text) {
    const width = character === "\t" ? tabSize - (column % tabSize) : getTextWidth(character);

    if (column > 0 && column + width > columns) {
      starts.push(position);
      column = 0;
    }

    column += width;
    position += character.length;
  }

  return {
    count: starts.length,
    getStart: (piece) => starts[piece] ?? text.length,
    findPiece: (wanted) => starts.findLastIndex((start) => start <= wanted),
  };
};
