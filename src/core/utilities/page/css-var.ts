/** A style value as text, and as the number it begins with: "4px" is also 4. */
type CssValue = {
  readonly toString: () => string;
  readonly valueOf: () => number;
};

/** Reads and writes style properties of an element, such as `--row-height`. */
type CssVariables = {
  readonly get: (name: string) => CssValue;
  /** Numbers are pixels. Nothing, or an empty text, removes the property. */
  readonly set: (name: string, value: string | number | null | undefined) => void;
};

/** `cssVar(list).set("--row-height", 24)` */
export const cssVar = (element: HTMLElement): CssVariables => ({
  get: (name) => {
    const text = getComputedStyle(element).getPropertyValue(name).trim();

    return { toString: () => text, valueOf: () => Number.parseFloat(text) };
  },
  set: (name, value) => {
    const text = typeof value === "number" ? `${value}px` : value;
    element.style.setProperty(name, text || null);
  },
});
