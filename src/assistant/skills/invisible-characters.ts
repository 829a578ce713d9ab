/**
 * A text in which all can be seen. Some characters are invisible, or let those after them be read in another
 * order, so that a command looks harmless.
 */
export const showInvisibleCharacters = (text: string): string =>
  text.replace(
    /(?![\n\t])[\p{Cc}\p{Cf}\p{Zl}\p{Zp}]/gu,
    (character) => `\\u{${character.codePointAt(0)?.toString(16)}}`,
  );
