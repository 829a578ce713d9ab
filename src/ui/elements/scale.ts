import { mapValues } from "es-toolkit";

export const sizeUnitInPixels = 4;

const factors = {
  zero: 0,
  "4xs": 1 / 4,
  "3xs": 1 / 2,
  xxs: 1,
  xs: 2,
  s: 3,
  m: 4,
  l: 5,
  xl: 6,
  xxl: 7,
  "3xl": 8,
  "4xl": 9,
  "5xl": 10,
  "6xl": 11,
  "7xl": 12,
  "8xl": 13,
  "9xl": 14,
  "10xl": 15,
  "11xl": 16,
} as const;

/** The lengths that views are made with: "xs" is 8 px, "m" 16 px. */
export type TShirtSize = keyof typeof factors;

/** A size in pixels, for lengths that have to be computed. Elsewhere the sizes themselves do: `$padding="m"`. */
export const tShirtSizeInPixels = (size: TShirtSize): number => factors[size] * sizeUnitInPixels;

/** The declarations of a class for each size: `forEachSize((length) => `gap: ${length}`)` */
export const forEachSize = (getDeclarations: (length: string) => string) =>
  mapValues(factors, (_, size) => getDeclarations(`${tShirtSizeInPixels(size)}px`));
