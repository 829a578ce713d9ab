import Anser from "anser";

/** The text of a line without its colours. */
export const toPlainText = (content: string): string =>
  content.includes("\x1b") ? Anser.ansiToText(content) : content;

const wide =
  /[\u1100-\u115f\u2e80-\ua4cf\uac00-\ud7a3\uf900-\ufaff\ufe30-\ufe6f\uff00-\uff60\uffe0-\uffe6]|\p{Extended_Pictographic}/gu;

/** How wide a tab is, in characters. */
export const tabSize = 8;

/** How many characters wide a text is in a font whose characters have one width. */
export const getTextWidth = (text: string): number => {
  // Nearly all lines are of this kind.
  if (/^[\x20-\x7e]*$/.test(text)) {
    return text.length;
  }

  const withTabs = text.split("\t").reduce((width, part, index, { length }) => {
    const end = width + part.length + (part.match(wide)?.length ?? 0);

    return index === length - 1 ? end : (Math.floor(end / tabSize) + 1) * tabSize;
  }, 0);

  return withTabs;
};
