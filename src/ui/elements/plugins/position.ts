/*
 * Places elements by `position`, or shifts them by `transform`. Fixed choices are tables of CSS,
 * while the two offset plugins share one builder that makes a rule for each direction and size.
 * They differ only in whom the rule is for: the element itself or its children.
 */
import { getClassPlugin } from "../class-plugin.ts";
import { getPlugin } from "../plugin.ts";
import { getPluginStyles } from "../plugin-styles.ts";
import { forEachSize, type TShirtSize } from "../scale.ts";

const relativeStyles = getPluginStyles("relative", {
  relative: "position: relative",
  fixed: "position: fixed",
});

export const relativePlugin = getPlugin({
  props: ["$relative", "$fixed"],
  stylesheet: relativeStyles.stylesheet,
  // Both classes set `position`, so if both props are given only one takes effect.
  getChanges: ({ $relative, $fixed }: { readonly $relative?: true; readonly $fixed?: true }) => ({
    classes: [$relative && relativeStyles.classes.relative, $fixed && relativeStyles.classes.fixed],
  }),
});

/** The names tell which point of the element lies on which of the nearest element around with a position. */
export const absolutePlugin = getClassPlugin("$absolute", {
  true: "position: absolute",
  "absolute-center-left-to-relative-center-right":
    "position: absolute; left: 100%; top: 50%; transform: translateY(-50%)",
  "absolute-bottom-left-to-relative-top-left": "position: absolute; left: 0; bottom: 100%",
  "absolute-center-center-to-relative-bottom-right":
    "position: absolute; left: 100%; bottom: 100%; transform: translate(-50%, -50%)",
  "absolute-bottom-to-relative-bottom": "position: absolute; bottom: 0; left: 0; right: 0",
  "absolute-top-center-to-relative-top-center":
    "position: absolute; left: 50%; top: 0; transform: translateX(-50%)",
});

/**
 * The direction is where things move to: "top" moves them up.
 */
type Offset = {
  readonly direction: "top" | "right" | "bottom" | "left";
  readonly size: TShirtSize;
};

/**
 * The minus sign is put in front of the length as text. A length of `8px` gives `translateY(-8px)`
 * for "top", but a `calc()` would give invalid CSS there, so the scale has to hold plain lengths.
 */
const getOffsetStyles = (plugin: string, getRule: (transform: string) => string) =>
  getPluginStyles(plugin, {
    "&__top--*": forEachSize((length) => getRule(`transform: translateY(-${length})`)),
    "&__right--*": forEachSize((length) => getRule(`transform: translateX(${length})`)),
    "&__bottom--*": forEachSize((length) => getRule(`transform: translateY(${length})`)),
    "&__left--*": forEachSize((length) => getRule(`transform: translateX(-${length})`)),
  });

/**
 * An element has one `transform`, so an offset does not add to that of a centred `$absolute`
 * value: one replaces the other.
 */
const offsetStyles = getOffsetStyles("offset", (transform) => transform);

/** Moves the element, and nothing around it. */
export const offsetPlugin = getPlugin({
  props: ["$offset"],
  stylesheet: offsetStyles.stylesheet,
  // The direction picks the table and the size the class in it, as in `&__left--*` for "left".
  getChanges: ({ $offset: { direction, size } }: { readonly $offset: Offset }) => ({
    classes: offsetStyles.classes[`&__${direction}--*`][size],
  }),
});

/**
 * The rule reaches direct children only, and competes with a `transform` that a child has of its
 * own.
 */
const offsetChildrenStyles = getOffsetStyles(
  "offset-children",
  (transform) => `& > * { ${transform} }`,
);

/** Moves every child of the element. */
export const offsetChildrenPlugin = getPlugin({
  props: ["$offsetChildren"],
  stylesheet: offsetChildrenStyles.stylesheet,
  // The class goes on the parent, so the children need no props and new ones are moved as well.
  getChanges: ({ $offsetChildren: { direction, size } }: { readonly $offsetChildren: Offset }) => ({
    classes: offsetChildrenStyles.classes[`&__${direction}--*`][size],
  }),
});
