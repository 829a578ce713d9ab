/** Whether a text can be, or be part of, the name of one file, and leads nowhere else. */
export const isFileNamePart = (text: string): boolean =>
  !["", ".", ".."].includes(text) && !/[/\\\0]/.test(text);
