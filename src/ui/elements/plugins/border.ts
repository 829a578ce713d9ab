/*
 * Turns the `$border` prop into class names for lines and corners. The tables of declarations give
 * both the stylesheet and the lookup of its classes, so a value can be used only if it has an
 * entry there. For an element, `getAround` gives the classes for all four sides, `getSides` those
 * for single sides and `getCorners` the rounding; the plugin joins them and adds the solid style
 * when there is a line to draw. Nothing is kept between elements.
 */
import { mapValues } from "es-toolkit";
import { type ColorName, forEachColor, withAliases } from "../colors.ts";
import { forEachLineWidth, type LineWidth } from "../line-widths.ts";
import { getPlugin } from "../plugin.ts";
import { getPluginStyles } from "../plugin-styles.ts";

/**
 * The browser scales radii down until they fit the box, so the huge "full" gives round ends at any
 * size, while "50" makes an ellipse of a box that isn't square.
 */
const radii = {
  zero: "0",
  s: "2px",
  m: "4px",
  ml: "8px",
  l: "16px",
  "50": "50%",
  full: "1000000000000000000px",
} as const;

type Radius = keyof typeof radii;

const forEachRadius = (property: string) => mapValues(radii, (radius) => `${property}: ${radius}`);

/**
 * The alias is for the border as a whole; single sides take only real colour names.
 */
type BorderColor = ColorName | "borderPrimary";

/**
 * Colours by state. Without `normal`, no colour class is set for the resting state.
 */
type BorderColors = {
  readonly normal?: BorderColor | undefined;
  readonly hover?: BorderColor | undefined;
  readonly disabled?: BorderColor | undefined;
};

type Side = {
  readonly width?: LineWidth | undefined;
  readonly color?: ColorName | undefined;
};

type Border = {
  /** `true` is "xxs": 1 px. So is a border that has only a colour. */
  readonly width?: LineWidth | true | undefined;
  readonly color?: BorderColor | BorderColors | undefined;
  /** Rounds all corners; `true` is "s": 2 px. */
  readonly radius?: Radius | true | undefined;
  readonly radiusTopLeft?: Radius | undefined;
  readonly radiusTopRight?: Radius | undefined;
  readonly radiusBottomLeft?: Radius | undefined;
  readonly radiusBottomRight?: Radius | undefined;
  readonly top?: Side | undefined;
  readonly right?: Side | undefined;
  readonly bottom?: Side | undefined;
  readonly left?: Side | undefined;
  /** For the items of a list: the last one has no border. */
  readonly exceptLast?: boolean | undefined;
};

/**
 * The order of the tables matters, since these classes set overlapping properties: single sides
 * come after the whole border, so width "m" with a top width of "xs" gives 4 px around and 2 px on
 * top. Within the colour table the rules go from colour to colour, so hover and disabled win over
 * the normal colour by their pseudo-class, not by their place.
 */
const { classes, stylesheet } = getPluginStyles(
  "border",
  { "border__style--solid": "border-style: solid" },
  { "border__radius--*": forEachRadius("border-radius") },
  { "border__width--*": forEachLineWidth((width) => `border-width: ${width}`) },
  {
    "border__color--*": forEachColor((color) => `border-color: ${color}`),
    "border__color--*--hover": forEachColor((color) => `&:hover { border-color: ${color} }`),
    "border__color--*--disabled": forEachColor((color) => `&:disabled { border-color: ${color} }`),
  },
  { "borderTop__width--*": forEachLineWidth((width) => `border-top-width: ${width}`) },
  { "borderTop__color--*": forEachColor((color) => `border-top-color: ${color}`) },
  { "borderRight__width--*": forEachLineWidth((width) => `border-right-width: ${width}`) },
  { "borderRight__color--*": forEachColor((color) => `border-right-color: ${color}`) },
  { "borderBottom__width--*": forEachLineWidth((width) => `border-bottom-width: ${width}`) },
  { "borderBottom__color--*": forEachColor((color) => `border-bottom-color: ${color}`) },
  { "borderLeft__width--*": forEachLineWidth((width) => `border-left-width: ${width}`) },
  { "borderLeft__color--*": forEachColor((color) => `border-left-color: ${color}`) },
  { "borderRadiusTopRight--*": forEachRadius("border-top-right-radius") },
  { "borderRadiusBottomRight--*": forEachRadius("border-bottom-right-radius") },
  { "borderRadiusBottomLeft--*": forEachRadius("border-bottom-left-radius") },
  { "borderRadiusTopLeft--*": forEachRadius("border-top-left-radius") },
  { "border--except-last": "&:last-child { border-width: 0 }" },
);

/**
 * Lets "borderPrimary" be looked up like a colour, with the classes of "grey60" in place of rules
 * of its own.
 */
const aliases = { borderPrimary: "grey60" } as const;
const normalColors = withAliases(classes["border__color--*"], aliases);
const hoverColors = withAliases(classes["border__color--*--hover"], aliases);
const disabledColors = withAliases(classes["border__color--*--disabled"], aliases);

export const borderPlugin = getPlugin({
  props: ["$border"],
  stylesheet,
  getChanges: ({ $border }: { readonly $border: Border }) => {
    // Kept apart from the corners, because only these entries call for a border style. Without
    // one, CSS draws no border whatever its width; with only a radius, the element is rounded and
    // gets no line.
    const lines = [
      ...getAround($border),
      ...getSides($border),
      $border.exceptLast && classes["border--except-last"],
    ];

    return {
      classes: [
        ...getCorners($border),
        ...lines,
        lines.some(Boolean) && classes["border__style--solid"],
      ],
    };
  },
});

/**
 * A radius for all corners rules out the single ones: "m" with a top left of "zero" rounds all
 * four by 4 px. "zero" is a text and so counts as given.
 */
const getCorners = (border: Border) => {
  const { radius, radiusTopRight, radiusBottomRight, radiusBottomLeft, radiusTopLeft } = border;

  return radius
    ? [classes["border__radius--*"][radius === true ? "s" : radius]]
    : [
        radiusTopRight && classes["borderRadiusTopRight--*"][radiusTopRight],
        radiusBottomRight && classes["borderRadiusBottomRight--*"][radiusBottomRight],
        radiusBottomLeft && classes["borderRadiusBottomLeft--*"][radiusBottomLeft],
        radiusTopLeft && classes["borderRadiusTopLeft--*"][radiusTopLeft],
      ];
};

/**
 * Width and colour fill in for each other: `{ width: "m" }` gives 4 px in "borderPrimary", `{
 * color: "grey60" }` gives 1 px in that colour. With neither there are no classes, which leaves
 * single sides to themselves.
 */
const getAround = ({ width, color }: Border) => {
  if (!width && !color) {
    return [];
  }

  // A plain name is the colour for the resting state alone. An object is taken as it is, without
  // the default for a missing `normal`.
  const { normal, hover, disabled }: BorderColors =
    typeof color === "object" ? color : { normal: color || "borderPrimary" };

  return [
    classes["border__width--*"][!width || width === true ? "xxs" : width],
    normal && normalColors[normal],
    hover && hoverColors[hover],
    disabled && disabledColors[disabled],
  ];
};

/**
 * Width and colour are independent here: neither brings a default for the other, unlike in
 * `getAround`. A side that isn't given yields undefined entries, which the plugin's check for
 * lines passes over.
 */
const getSides = ({ top, right, bottom, left }: Border) => [
  top?.width && classes["borderTop__width--*"][top.width],
  top?.color && classes["borderTop__color--*"][top.color],
  right?.width && classes["borderRight__width--*"][right.width],
  right?.color && classes["borderRight__color--*"][right.color],
  bottom?.width && classes["borderBottom__width--*"][bottom.width],
  bottom?.color && classes["borderBottom__color--*"][bottom.color],
  left?.width && classes["borderLeft__width--*"][left.width],
  left?.color && classes["borderLeft__color--*"][left.color],
];
