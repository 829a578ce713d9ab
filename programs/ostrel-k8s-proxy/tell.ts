import { blankCredentials } from "#core/utilities/texts/blank-credentials.ts";

let last = "";

/** Tells the user, who watches the cluster connect, what went wrong. Not what was told just before. */
export const tell = (text: string): void => {
  const message = blankCredentials(text).trim();

  if (message && message !== last) {
    last = message;
    process.stderr.write(`${message}\n`);
  }
};
