/*
 * Lays out an element as a flex container, with `true` standing for a plain row. Callers name the
 * sides that are seen, so `getChanges` first sorts the two alignments into the one along the
 * direction and the one across it, and then looks each up in its own table. The tables become
 * classes once, when the module loads, together with those for gaps.
 */
import { type Gap, gapClasses, getGapClasses } from "../gap.ts";
import { getPlugin } from "../plugin.ts";
import { getPluginStyles } from "../plugin-styles.ts";

type Distribution = "space-around" | "space-between";

type Flex = {
  readonly direction?:
    | "horizontal"
    | "horizontal-reversed"
    | "vertical"
    | "vertical-reversed"
    | undefined;
  /** The sides are those that are seen, whatever the direction. */
  readonly verticalAlign?: "stretch" | "center" | "top" | "bottom" | Distribution | undefined;
  readonly horizontalAlign?: "stretch" | "center" | "left" | "right" | Distribution | undefined;
  readonly gap?: Gap | undefined;
  readonly wrap?: boolean | undefined;
};

type Declarations = Readonly<Record<string, string>>;

/**
 * A reversed direction puts `flex-start` at the right or the bottom. Called with the two values
 * swapped, the same table then still gives the side that is seen.
 */
const alignAlong = (start: string, end: string): Declarations => ({
  stretch: "justify-content: stretch",
  center: "justify-content: center",
  top: `justify-content: ${start}`,
  left: `justify-content: ${start}`,
  bottom: `justify-content: ${end}`,
  right: `justify-content: ${end}`,
  "space-around": "justify-content: space-around",
  "space-between": "justify-content: space-between",
});

/**
 * Reversing turns only the axis along the direction, so one table is enough across it.
 */
const alignAcross: Declarations = {
  stretch: "align-items: stretch",
  center: "align-items: center",
  top: "align-items: flex-start",
  left: "align-items: flex-start",
  bottom: "align-items: flex-end",
  right: "align-items: flex-end",
};

const { classes, stylesheet } = getPluginStyles(
  "flex",
  {
    flex: "display: flex",
    flex__wrap: "flex-wrap: wrap",
    "flex__direction--*": {
      horizontal: "flex-direction: row",
      "horizontal-reversed": "flex-direction: row-reverse",
      vertical: "flex-direction: column",
      "vertical-reversed": "flex-direction: column-reverse",
    },
    "flex__along--*": alignAlong("flex-start", "flex-end"),
    "flex__along-reversed--*": alignAlong("flex-end", "flex-start"),
    "flex__across--*": alignAcross,
  },
  gapClasses,
);

export const flexPlugin = getPlugin({
  props: ["$flex"],
  stylesheet,
  getChanges: ({ $flex }: { readonly $flex: true | Flex }) => {
    const {
      direction = "horizontal",
      verticalAlign,
      horizontalAlign,
      gap,
      wrap,
    } = $flex === true ? ({} as Flex) : $flex;
    // For `{ direction: "vertical-reversed", verticalAlign: "top" }`, `along` is "top" and the
    // reversed table gives `justify-content: flex-end`, which is the upper end of a
    // `column-reverse`.
    const [along, across] = direction.startsWith("horizontal")
      ? [horizontalAlign, verticalAlign]
      : [verticalAlign, horizontalAlign];
    const alongClasses = direction.endsWith("reversed")
      ? classes["flex__along-reversed--*"]
      : classes["flex__along--*"];

    return {
      classes: [
        classes.flex,
        classes["flex__direction--*"][direction],
        along && alongClasses[along],
        across && classes["flex__across--*"][across],
        wrap && classes.flex__wrap,
        ...getGapClasses(classes, gap),
      ],
    };
  },
});
