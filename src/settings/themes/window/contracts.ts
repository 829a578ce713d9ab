import type { Theme } from "../contracts.ts";

// A page knows its theme only once main has told the user's preferences. Until then it is empty, and has
// the background of the last theme. Local storage would not do: it belongs to a port, and that is another
// one at every start.

const cookieName = "last-theme";
const yearInSeconds = 365 * 24 * 60 * 60;

export const keepLastTheme = ({ type, colors }: Pick<Theme, "type" | "colors">): void => {
  const value = `${type}/${encodeURIComponent(colors.mainBackground)}`;

  // biome-ignore lint/suspicious/noDocumentCookie: the other way to write it would not be done before a reload
  document.cookie = `${cookieName}=${value}; max-age=${yearInSeconds}; secure; samesite=strict`;
};

/** Our dark theme, before a first start has ended. */
const defaultTheme = `dark/${encodeURIComponent("#181A1C")}`;

export const showLastTheme = (): void => {
  const kept = document.cookie.split("; ").find((cookie) => cookie.startsWith(`${cookieName}=`));
  const [type = "", background = ""] = (kept?.split("=")[1] ?? defaultTheme).split("/");
  const { style } = document.documentElement;

  style.colorScheme = type;
  style.setProperty("--mainBackground", decodeURIComponent(background));
  style.background = "var(--mainBackground)";
};
