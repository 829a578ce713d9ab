import { mapValues } from "es-toolkit";

// Named as sizes are, but in smaller steps.
const widths = {
  zero: 0,
  xxs: 1,
  xs: 2,
  s: 3,
  m: 4,
  l: 6,
  xl: 8,
  xxl: 10,
  "3xl": 12,
  "4xl": 14,
  "5xl": 16,
} as const;

/** The widths of borders and outlines: "xxs" is 1 px, "m" 4 px. */
export type LineWidth = keyof typeof widths;

/** The declarations of a class for each width, as `forEachSize` gives them for sizes. */
export const forEachLineWidth = (getDeclarations: (width: string) => string) =>
  mapValues(widths, (width) => getDeclarations(`${width}px`));
