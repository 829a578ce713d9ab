/** Whether a text can be, or be part of, the name of one file, and leads nowhere else. */
export const isFileNamePart = (text: string): boolean =>
  !["", ".", ".."].includes(text) && !/[/\\\0]/.test(text);

const toCode = (character: string) => `%${character.charCodeAt(0).toString(16).toUpperCase()}`;

// Windows takes these for devices, whatever their ending, and drops a dot at the end.
const device = /^(?:con|prn|aux|nul|com\d|lpt\d)(?=\.|$)/i;

/** Makes any text the name of a file: "a/b" becomes "a%2Fb". */
export const toFileName = (text: string): string =>
  encodeURIComponent(text)
    .replace(/[!~*'()]|^\.|\.$/g, toCode)
    .replace(device, (name) => toCode(name) + name.slice(1));

/** Gives nothing for a name that `toFileName` has not made. */
export const fromFileName = (name: string): string | undefined => {
  try {
    const text = decodeURIComponent(name);

    return toFileName(text) === name ? text : undefined;
  } catch {
    return undefined;
  }
};
