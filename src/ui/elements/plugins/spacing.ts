/*
 * Builds the classes and stylesheets behind `$padding` and `$margin`, and picks the classes for
 * one element's value. `getSpacing` runs once per property while the module loads. Its stylesheet
 * goes to the plugin as it is, and the plugin's `getChanges` calls its `getClasses` with the value
 * of the prop.
 */
import { getPlugin } from "../plugin.ts";
import { getPluginStyles } from "../plugin-styles.ts";
import { forEachSize, type TShirtSize } from "../scale.ts";

type Size = TShirtSize | undefined;

/** A side wins over `vertical` and `horizontal`, which stand for two sides each. */
type Sides = {
  readonly top?: Size;
  readonly right?: Size;
  readonly bottom?: Size;
  readonly left?: Size;
  readonly vertical?: Size;
  readonly horizontal?: Size;
};

/** `true` is the size "xs": 8 px. */
type Spacing = true | TShirtSize | Sides;

const getSpacing = (property: "padding" | "margin", further: { readonly auto?: string } = {}) => {
  const { classes, stylesheet } = getPluginStyles(property, {
    "&--*": { ...forEachSize((length) => `${property}: ${length}`), ...further },
    "&__top--*": forEachSize((length) => `${property}-top: ${length}`),
    "&__right--*": forEachSize((length) => `${property}-right: ${length}`),
    "&__bottom--*": forEachSize((length) => `${property}-bottom: ${length}`),
    "&__left--*": forEachSize((length) => `${property}-left: ${length}`),
  });

  const getClasses = (spacing: Spacing | "auto") => {
    if (typeof spacing !== "object") {
      return classes["&--*"][spacing === true ? "xs" : spacing];
    }

    const { vertical, horizontal } = spacing;
    // A default applies only where a side is undefined. `{ vertical: "s", top: "m" }` gives 16 px
    // at the top and 12 px at the bottom, while right and left stay undefined and add no class.
    const { top = vertical, right = horizontal, bottom = vertical, left = horizontal } = spacing;

    return [
      top && classes["&__top--*"][top],
      right && classes["&__right--*"][right],
      bottom && classes["&__bottom--*"][bottom],
      left && classes["&__left--*"][left],
    ];
  };

  return { getClasses, stylesheet };
};

const padding = getSpacing("padding");

export const paddingPlugin = getPlugin({
  props: ["$padding"],
  stylesheet: padding.stylesheet,
  getChanges: ({ $padding }: { readonly $padding: Spacing }) => ({
    classes: padding.getClasses($padding),
  }),
});

/**
 * CSS has no `auto` for padding, so only margin gets that class, and the type of `$padding` leaves
 * it out.
 */
const margin = getSpacing("margin", { auto: "margin: auto" });

export const marginPlugin = getPlugin({
  props: ["$margin"],
  stylesheet: margin.stylesheet,
  getChanges: ({ $margin }: { readonly $margin: Spacing | "auto" }) => ({
    classes: margin.getClasses($margin),
  }),
});
