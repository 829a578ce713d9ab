import type { Theme } from "../contracts.ts";

// A page knows its theme only once main has told the user's preferences. Until then it is empty, and has
// the background of the last theme. Local storage would not do: it belongs to a port, and that is another
// one at every start. So would a cookie without a domain.

const yearInSeconds = 365 * 24 * 60 * 60;

export const keepLastTheme = ({ type, colors }: Pick<Theme, "type" | "colors">): void => {
  // Pages lie in several folders, and share it.
  const attributes = `domain=${location.hostname}; path=/; max-age=${yearInSeconds}; secure; samesite=strict`;

  // biome-ignore lint/suspicious/noDocumentCookie: the other way to write it would not be done before a reload
  document.cookie = `last-theme=${type}/${colors.mainBackground}; ${attributes}`;
};

export const showLastTheme = (): void => {
  // Before a first start has ended, it is our dark theme.
  const [, type = "dark", background = "#181A1C"] =
    /\blast-theme=(\w+)\/([^;]+)/.exec(document.cookie) ?? [];
  const { style } = document.documentElement;

  style.colorScheme = type;
  style.setProperty("--mainBackground", background);
  style.background = "var(--mainBackground)";
};
