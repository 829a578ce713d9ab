import { mapValues } from "es-toolkit";
import { getReadableText } from "#core/utilities/texts/readable-colors.ts";

// Of two states of an element that apply at once, the one with the later colour wins.
const colors = {
  inherit: "inherit",
  white: "white",
  transparent: "transparent",
  grey100: "var(--grey100)",
  grey80: "var(--grey80)",
  grey60: "var(--grey60)",
  grey40: "var(--grey40)",
  grey30: "var(--grey30)",
  grey25: "var(--grey25)",
  grey20: "var(--grey20)",
  grey10: "var(--grey10)",
  grey70: "var(--grey70)",
  grey80Alpha85: "var(--grey80Alpha85)",
  blackAlpha70: "rgb(0 0 0 / 0.7)",
  primary: "var(--primary)",
  accent: "var(--buttonAccentBackground)",
  success: "var(--success)",
  notice: "var(--notice)",
  warning: "var(--warning)",
  critical: "var(--critical)",
  successTint: "var(--successTint, rgb(76 175 80 / 0.1))",
  warningTint: "var(--warningTint, rgb(255 152 0 / 0.1))",
  criticalTint: "var(--criticalTint, rgb(206 57 51 / 0.1))",
  link: "var(--primary)",
  code: "var(--code)",
  optionHover: "var(--inputOptionHoverColor)",
} as const;

/** The colours that views are painted with. The theme decides what they are. */
export type ColorName = keyof typeof colors;

/** The declarations of a class for each colour: `forEachColor((color) => `color: ${color}`)` */
export const forEachColor = (getDeclarations: (color: string) => string) =>
  mapValues(colors, (color) => getDeclarations(color));

const colorsOfThemes = new Set<string>([
  "grey25",
  "primary",
  "accent",
  "success",
  "notice",
  "warning",
  "critical",
  "link",
  "code",
] satisfies ColorName[]);

/** The same for the colours of texts, which have to be readable in every theme. */
export const forEachTextColor = (getDeclarations: (color: string) => string) =>
  mapValues(colors, (color, name) =>
    getDeclarations(colorsOfThemes.has(name) ? getReadableText(color) : color),
  );

/** Lets classes of colours be found by further names, which tell what a colour is for. */
export const withAliases = <Alias extends string>(
  classOf: Readonly<Record<ColorName, string>>,
  aliases: Readonly<Record<Alias, ColorName>>,
): Readonly<Record<ColorName | Alias, string>> => ({
  ...classOf,
  ...mapValues(aliases, (color) => classOf[color]),
});
