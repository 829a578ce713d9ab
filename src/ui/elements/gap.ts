import { forEachSize, type TShirtSize } from "./scale.ts";

/** Between all children, or otherwise between columns than between rows. */
export type Gap =
  TShirtSize | { readonly column?: TShirtSize | undefined; readonly row?: TShirtSize | undefined };

/** The styles of a plugin whose children have gaps. */
export const gapClasses = {
  "&__gap--*": forEachSize((length) => `gap: ${length}`),
  "&__gap--column--*": forEachSize((length) => `column-gap: ${length}`),
  "&__gap--row--*": forEachSize((length) => `row-gap: ${length}`),
};

export const getGapClasses = (
  classes: Readonly<Record<keyof typeof gapClasses, Readonly<Record<TShirtSize, string>>>>,
  gap: Gap = {},
) =>
  typeof gap === "string"
    ? [classes["&__gap--*"][gap]]
    : [
        gap.column && classes["&__gap--column--*"][gap.column],
        gap.row && classes["&__gap--row--*"][gap.row],
      ];
