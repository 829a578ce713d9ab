/*
 * Sets the colour and width of the outline that an element shows under the focus of the keyboard,
 * with a class for each.
 */
import { type ColorName, forEachColor } from "../colors.ts";
import { forEachLineWidth, type LineWidth } from "../line-widths.ts";
import { getPlugin } from "../plugin.ts";
import { getPluginStyles } from "../plugin-styles.ts";

type Outline = {
  /** How the element looks while it has the focus of the keyboard. */
  readonly focusVisible?:
    | { readonly color?: ColorName | undefined; readonly width?: LineWidth | undefined }
    | undefined;
};

const { classes, stylesheet } = getPluginStyles(
  "outline",
  { outline: "&:focus-visible { outline-style: solid }" },
  { "color--*": forEachColor((color) => `&:focus-visible { outline-color: ${color} }`) },
  { "width--*": forEachLineWidth((width) => `&:focus-visible { outline-width: ${width} }`) },
);

export const outlinePlugin = getPlugin({
  props: ["$outline"],
  stylesheet,
  getChanges: ({ $outline: { focusVisible } }: { readonly $outline: Outline }) => {
    const { color, width } = focusVisible ?? {};

    // Either value alone also brings the solid style, without which the outline might not be
    // drawn: `{ color }` gives two classes, both values give three, and an empty `focusVisible`
    // gives none.
    return {
      classes: [
        (color || width) && classes.outline,
        color && classes["color--*"][color],
        width && classes["width--*"][width],
      ],
    };
  },
});
