import type { ShellFamily } from "./shells.ts";

/** Makes one argument of a text for a POSIX shell, whatever is in it. */
export const shellQuote = (text: string): string => `'${text.replaceAll("'", "'\\''")}'`;

/**
 * Makes one argument of a text for cmd.exe. A line break would end the command, so it becomes a blank.
 */
export const windowsShellQuote = (text: string): string => {
  const quoted = text
    .replace(/\r\n|\r|\n/g, " ")
    .replaceAll('"', '""')
    // Variables are filled in between quotes too, but not where a caret stands before the sign.
    .replaceAll("%", '"^%"');

  // Programs take a backslash before a quote for its escape, and two of them for one backslash.
  return `"${quoted}"`.replace(/\\+(?=")/g, "$&$&");
};

/** Makes one argument of a text for the user's shell: `shellQuoteByFamily[family](path)`. */
export const shellQuoteByFamily: Readonly<Record<ShellFamily, (text: string) => string>> = {
  posix: shellQuote,
  fish: (text) => `'${text.replace(/[\\']/g, "\\$&")}'`,
  cmd: windowsShellQuote,
  // PowerShell takes the typographic single quotes for plain ones.
  powershell: (text) => `'${text.replace(/['\u2018-\u201b]/g, "$&$&")}'`,
};
