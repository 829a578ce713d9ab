/*
 * Turns the options of `$font` into classes, one for each option that is set. The names of sizes
 * and line heights are taken from the keys of the style tables, so a new entry there is at once a
 * valid value of the prop. `$font={true}` sets no option and so adds no class.
 */
import { getPlugin } from "../plugin.ts";
import { getPluginStyles } from "../plugin-styles.ts";

/**
 * With a unit of 8 px, `xxs` comes to 10 px, `l` to 18, `xl` to 20, `xxl` to 22, `3xl` to 24 and
 * `4xl` to 32. The three sizes between follow variables of their own.
 */
const { classes, stylesheet } = getPluginStyles(
  "font",
  {
    "font__size--*": {
      xxs: "font-size: calc(var(--unit) * 1.25)",
      xs: "font-size: var(--font-size-small)",
      s: "font-size: var(--font-size)",
      m: "font-size: var(--font-size-big)",
      l: "font-size: calc(var(--unit) * 2.25)",
      xl: "font-size: calc(var(--unit) * 2.5)",
      xxl: "font-size: calc(var(--unit) * 2.75)",
      "3xl": "font-size: calc(var(--unit) * 3)",
      "4xl": "font-size: calc(var(--unit) * 4)",
    },
  },
  {
    "font__line-height--*": {
      none: "line-height: 1",
      tight: "line-height: 1.2",
      normal: "line-height: 1.5",
      loose: "line-height: 2",
    },
  },
  {
    "font--bold": "font-weight: bold",
    "font--weight-600": "font-weight: 600",
    "font--no-wrap": "white-space: nowrap",
    "font--force-wrap": "overflow-wrap: break-word",
    "font--uppercase": "text-transform: uppercase",
    "font--italic": "font-style: italic",
    "font--underline": "text-decoration: underline",
    "font--text-overflow--*": {
      ellipsis: "text-overflow: ellipsis; white-space: nowrap; overflow: hidden",
      clip: "text-overflow: clip; white-space: nowrap; overflow: hidden",
    },
  },
);

type Font = {
  /** "s" is the size of most text: 14 px. */
  readonly size?: keyof (typeof classes)["font__size--*"] | undefined;
  /**
   * `true` is the CSS weight `bold`, which equals 700; "600" is a little lighter.
   */
  readonly bold?: boolean | "600" | undefined;
  readonly lineHeight?: keyof (typeof classes)["font__line-height--*"] | undefined;
  /** How a text ends that is too long for its line. */
  readonly textOverflow?: "default" | "ellipsis" | "clip" | undefined;
  /**
   * Not needed beside "ellipsis" or "clip" of `textOverflow`, which keep the text on one line
   * themselves.
   */
  readonly noWrap?: boolean | undefined;
  /** Also breaks words that are too long for a line. */
  readonly forceWrap?: boolean | undefined;
  readonly italic?: boolean | undefined;
  readonly uppercase?: boolean | undefined;
  readonly underline?: boolean | undefined;
};

export const fontPlugin = getPlugin({
  props: ["$font"],
  stylesheet,
  getChanges: ({ $font }: { readonly $font: true | Font }) => {
    const {
      size,
      bold,
      lineHeight,
      textOverflow = "default",
      noWrap,
      forceWrap,
      italic,
      uppercase,
      underline,
    }: Font = $font === true ? {} : $font;

    // Both tests of `bold` are strict because "600" is truthy, too, and would otherwise get both
    // weights. "default" has no entry in its table, so it is sorted out before the lookup.
    return {
      classes: [
        size && classes["font__size--*"][size],
        bold === true && classes["font--bold"],
        bold === "600" && classes["font--weight-600"],
        lineHeight && classes["font__line-height--*"][lineHeight],
        textOverflow !== "default" && classes["font--text-overflow--*"][textOverflow],
        noWrap && classes["font--no-wrap"],
        forceWrap && classes["font--force-wrap"],
        italic && classes["font--italic"],
        uppercase && classes["font--uppercase"],
        underline && classes["font--underline"],
      ],
    };
  },
});
