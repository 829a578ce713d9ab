/*
 * Turns $color and $backgroundColor into class names from stylesheets that are built once, when
 * the module loads. Each table holds a class per colour for one state of the element, such as
 * hover or focus, and the aliases are laid over these tables as further names. The plugins then
 * merely look up the names they are given, so they keep no state and write no inline style. A
 * plain string counts as the normal colour, while an object gives each state its own.
 */
import { mapValues } from "es-toolkit";
import { type ColorName, forEachColor, forEachTextColor, withAliases } from "../colors.ts";
import { getPlugin } from "../plugin.ts";
import { getPluginStyles } from "../plugin-styles.ts";

const textAliases = {
  textMuted: "grey25",
  textDefault: "grey20",
  textHighlight: "grey10",
} as const;

type TextColor = ColorName | keyof typeof textAliases;

type TextColors = {
  readonly normal?: TextColor | undefined;
  readonly hover?: TextColor | undefined;
  readonly focus?: TextColor | undefined;
  /**
   * Works through :disabled, which matches form controls such as a button or an input, but not a
   * div or a link.
   */
  readonly disabled?: TextColor | undefined;
};

const text = getPluginStyles("color", {
  "color--*": forEachTextColor((color) => `color: ${color}`),
  "color-hover--*": forEachTextColor((color) => `&:hover { color: ${color} }`),
  "color-focus--*": forEachTextColor((color) => `&:focus { color: ${color} }`),
  "color-disabled--*": forEachTextColor((color) => `&:disabled { color: ${color} }`),
});
/**
 * Aliases are added to the lookup and not to the stylesheet: textMuted finds the class of grey25,
 * without a rule of its own.
 */
const textClasses = mapValues(text.classes, (classOf) => withAliases(classOf, textAliases));

export const colorPlugin = getPlugin({
  props: ["$color"],
  stylesheet: text.stylesheet,
  getChanges: ({ $color }: { readonly $color: TextColor | TextColors }) => {
    // "textMuted" becomes { normal: "textMuted" }. The other states are then undefined, and so are
    // their entries in the list of classes.
    const { normal, hover, focus, disabled }: TextColors =
      typeof $color === "string" ? { normal: $color } : $color;

    return {
      classes: [
        normal && textClasses["color--*"][normal],
        hover && textClasses["color-hover--*"][hover],
        focus && textClasses["color-focus--*"][focus],
        disabled && textClasses["color-disabled--*"][disabled],
      ],
    };
  },
});

const backgroundAliases = {
  backgroundPrimary: "grey80",
  backgroundSecondary: "grey100",
  backgroundPrimaryDimmed: "grey80Alpha85",
} as const;

type BackgroundColor = ColorName | keyof typeof backgroundAliases;

/**
 * Unlike the colours of text, these have none for a disabled element.
 */
type BackgroundColors = {
  readonly normal?: BackgroundColor | undefined;
  readonly hover?: BackgroundColor | undefined;
  readonly focus?: BackgroundColor | undefined;
};

// Tables of their own, so that a focused element under the pointer shows the colour of the focus.
const background = getPluginStyles(
  "background-color",
  { "backgroundColor--*": forEachColor((color) => `background-color: ${color}`) },
  {
    "backgroundColor-hover--*": forEachColor((color) => `&:hover { background-color: ${color} }`),
  },
  {
    "backgroundColor-focus--*": forEachColor((color) => `&:focus { background-color: ${color} }`),
  },
);
const backgroundClasses = mapValues(background.classes, (classOf) =>
  withAliases(classOf, backgroundAliases),
);

export const backgroundColorPlugin = getPlugin({
  props: ["$backgroundColor"],
  stylesheet: background.stylesheet,
  getChanges: ({
    $backgroundColor,
  }: {
    readonly $backgroundColor: BackgroundColor | BackgroundColors;
  }) => {
    const { normal, hover, focus }: BackgroundColors =
      typeof $backgroundColor === "string" ? { normal: $backgroundColor } : $backgroundColor;

    return {
      classes: [
        normal && backgroundClasses["backgroundColor--*"][normal],
        hover && backgroundClasses["backgroundColor-hover--*"][hover],
        focus && backgroundClasses["backgroundColor-focus--*"][focus],
      ],
    };
  },
});
