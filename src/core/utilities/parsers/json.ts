import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { toWholeNumber } from "#core/utilities/values/whole-numbers.ts";

export type Convert = (
  key: string,
  value: unknown,
  context?: { readonly source?: string },
) => unknown;

/**
 * Reads whole numbers as `bigint` that JavaScript would round: `json.parse(text, { reviver: toExactNumber })`. It takes
 * several times as long, so lists go without.
 */
export const toExactNumber: Convert = (_, value, { source = "" } = {}) =>
  typeof value === "number" && /^-?\d+$/.test(source) ? toWholeNumber(source) : value;

/** Writes them as numbers. */
export const fromExactNumber: Convert = (_, value) =>
  typeof value === "bigint" ? JSON.rawJSON(String(value)) : value;

/** Reads and writes JSON without throwing: `json.parse(text)`. */
export const json = {
  parse: withTryForResult(
    (text: string, { reviver }: { readonly reviver?: Convert | undefined } = {}) =>
      JSON.parse(text, reviver),
  ),

  stringify: withTryForResult(
    (
      value: unknown,
      { replacer, space }: { readonly replacer?: Convert; readonly space?: string | number } = {},
    ) => {
      const text: string | undefined = JSON.stringify(value, replacer, space);

      if (text === undefined) {
        throw new TypeError(`A value of the type ${typeof value} has no JSON text`);
      }

      return text;
    },
  ),
};
