/**
 * Flattens any nesting of strings, lists and records into one stream of names, which a Set then
 * thins out, so a name keeps the place of its first appearance.
 */
export type ClassNames =
  | string
  | number
  | boolean
  | null
  | undefined
  | readonly ClassNames[]
  | { readonly [name: string]: unknown };

/** `cssNames("button", { active }, className)` joins class names; records give those whose value is truthy. */
export const cssNames = (...parts: readonly ClassNames[]): string =>
  [...new Set(parts.flatMap(namesIn))].join(" ");

const namesIn = (part: ClassNames): readonly string[] => {
  if (typeof part === "string") {
    // Leading or doubled spaces would otherwise yield empty names.
    return part.split(/\s+/).filter(Boolean);
  }

  if (typeof part !== "object" || part === null) {
    return [];
  }

  // Keys are split again, since one key may hold several names, as in `{ "b c": 1 }`.
  return isList(part)
    ? part.flatMap(namesIn)
    : Object.keys(part)
        .filter((name) => part[name])
        .flatMap(namesIn);
};

const isList = (part: object): part is readonly ClassNames[] => Array.isArray(part);
