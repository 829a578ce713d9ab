/*
 * Lays out an element as a grid of equal columns. A number picks one of the classes prepared
 * below, whereas a least width goes into a custom property on the element, which a single class
 * reads, so that any width works without a rule of its own.
 */
import { type Gap, gapClasses, getGapClasses } from "../gap.ts";
import { getPlugin } from "../plugin.ts";
import { getPluginStyles } from "../plugin-styles.ts";

type Grid = {
  /** Up to six of the same width, or as many as fit of a width in design units of 8 px. */
  readonly columns: number | { readonly minWidth: number };
  readonly gap?: Gap | undefined;
  readonly alignItems?: "stretch" | "center" | "start" | "end" | undefined;
};

/**
 * The minimum of 0 matters: a bare `1fr` does not shrink below its content, so a long word could
 * make one column wider than the rest.
 */
const equalColumns: Readonly<Record<number, string>> = Object.fromEntries(
  [1, 2, 3, 4, 5, 6].map((count) => [
    count,
    `grid-template-columns: repeat(${count}, minmax(0, 1fr))`,
  ]),
);

const { classes, stylesheet } = getPluginStyles(
  "grid",
  {
    grid: "display: grid",
    "grid__columns--*": equalColumns,
    "grid__columns--min-width":
      "grid-template-columns: repeat(auto-fill, minmax(min(var(--grid-min-column-width), 100%), 1fr))",
    "grid__align-items--*": {
      stretch: "align-items: stretch",
      center: "align-items: center",
      start: "align-items: start",
      end: "align-items: end",
    },
  },
  gapClasses,
);

export const gridPlugin = getPlugin({
  props: ["$grid"],
  stylesheet,
  // `{ minWidth: 30 }` asks for at least 240 px, so 500 px without a gap hold two columns of 250
  // px.
  getChanges: ({ $grid: { columns, gap, alignItems } }: { readonly $grid: Grid }) => ({
    classes: [
      classes.grid,
      typeof columns === "number"
        ? classes["grid__columns--*"][columns]
        : classes["grid__columns--min-width"],
      alignItems && classes["grid__align-items--*"][alignItems],
      ...getGapClasses(classes, gap),
    ],
    ...(typeof columns === "object" && {
      style: { "--grid-min-column-width": `calc(var(--unit) * ${columns.minWidth})` },
    }),
  }),
});
