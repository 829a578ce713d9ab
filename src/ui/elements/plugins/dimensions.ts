/*
 * Sets the width and height of an element and their limits. Lengths from the fixed scale and the
 * named ones get classes from stylesheets built in advance, while percentages and design units go
 * into the inline style. getLengths makes this split for both widthPlugin and heightPlugin.
 * sizePlugin has no stylesheet: it returns $width and $height as props, which are those that the
 * other two read.
 */
import { getPlugin, type Style } from "../plugin.ts";
import { getPluginStyles } from "../plugin-styles.ts";
import { forEachSize, type TShirtSize } from "../scale.ts";

type Percentage = `${number}%`;

/** A length in the design unit of 8 px. */
type DesignUnits = { readonly units: number };

type Length = TShirtSize | "full" | "stretch" | Percentage;

type Width = {
  readonly width?: Length | undefined;
  /** "fit" is as wide as what it holds. */
  readonly min?: TShirtSize | "fit" | Percentage | DesignUnits | undefined;
  /** "content" is what reads well: 900 px. */
  readonly max?: TShirtSize | "full" | "content" | Percentage | undefined;
};

type Height = {
  readonly height?: Length | "auto" | undefined;
  readonly min?: TShirtSize | Percentage | undefined;
  readonly max?: TShirtSize | "full" | Percentage | undefined;
};

/**
 * Holds just the lengths that Width and Height both accept, because the same values go to both.
 * That leaves out "fit", "content", "auto" and design units.
 */
type Size = {
  readonly size?: Length | undefined;
  readonly min?: TShirtSize | Percentage | undefined;
  readonly max?: TShirtSize | "full" | Percentage | undefined;
};

/**
 * Loosely typed, so that a percentage can be looked up as well. It has no class and gives
 * undefined.
 */
type ClassOf = Readonly<Record<string, string>>;

/** Lengths that no stylesheet can hold in advance. */
const getInlineLength = (length: string | DesignUnits | undefined) => {
  // { units: 3 } gives calc(var(--unit) * 3), so the result follows the custom property.
  if (typeof length === "object") {
    return `calc(var(--unit) * ${length.units})`;
  }

  // "50%" is returned as it is. "full" has a class and gives undefined here, as does a length that
  // is not set.
  return length?.endsWith("%") ? length : undefined;
};

/** The classes and the inline style for some lengths, each with its property and its classes. */
const getLengths = (
  ...lengths: readonly [keyof Style, ClassOf, string | DesignUnits | undefined][]
) => {
  const inline = lengths.flatMap(([property, , length]) => {
    const value = getInlineLength(length);

    return value ? [[property, value]] : [];
  });

  // For { width: "50%", max: "content" } the classes are undefined, undefined and that of
  // "content", and the style is { width: "50%" }. Without any inline length the style is left out
  // altogether.
  return {
    classes: lengths.map(([, classOf, length]) =>
      typeof length === "string" ? classOf[length] : undefined,
    ),
    ...(inline.length > 0 && { style: Object.fromEntries(inline) as Style }),
  };
};

const width = getPluginStyles("width", {
  "width--*": {
    ...forEachSize((length) => `width: ${length}`),
    full: "width: 100%",
    stretch: "width: stretch",
  },
  "min-width--*": {
    ...forEachSize((length) => `min-width: ${length}`),
    fit: "min-width: max-content",
  },
  "max-width--*": {
    ...forEachSize((length) => `max-width: ${length}`),
    full: "max-width: 100%",
    content: "max-width: 900px",
  },
});

export const widthPlugin = getPlugin({
  props: ["$width"],
  stylesheet: width.stylesheet,
  getChanges: ({ $width }: { readonly $width: Length | Width }) => {
    // A string is short for the width alone, without limits.
    const { width: own, min, max } = typeof $width === "string" ? { width: $width } : $width;

    return getLengths(
      ["width", width.classes["width--*"], own],
      ["minWidth", width.classes["min-width--*"], min],
      ["maxWidth", width.classes["max-width--*"], max],
    );
  },
});

const height = getPluginStyles("height", {
  "height--*": {
    ...forEachSize((length) => `height: ${length}`),
    full: "height: 100%",
    stretch: "height: stretch",
    auto: "height: auto",
  },
  "min-height--*": forEachSize((length) => `min-height: ${length}`),
  "max-height--*": {
    ...forEachSize((length) => `max-height: ${length}`),
    full: "max-height: 100%",
  },
});

export const heightPlugin = getPlugin({
  props: ["$height"],
  stylesheet: height.stylesheet,
  getChanges: ({ $height }: { readonly $height: Length | "auto" | Height }) => {
    const { height: own, min, max } = typeof $height === "string" ? { height: $height } : $height;

    return getLengths(
      ["height", height.classes["height--*"], own],
      ["minHeight", height.classes["min-height--*"], min],
      ["maxHeight", height.classes["max-height--*"], max],
    );
  },
});

/** Width and height at once, in place of both. */
export const sizePlugin = getPlugin({
  props: ["$size"],
  getChanges: ({ $size }: { readonly $size: Length | Size }) => {
    const { size, min, max } = typeof $size === "string" ? { size: $size } : $size;

    // A percentage refers to another side each time: "50%" is half the width and half the height
    // of the containing block.
    return { props: { $width: { width: size, min, max }, $height: { height: size, min, max } } };
  },
});
