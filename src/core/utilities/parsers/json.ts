import { withTryForResult } from "#core/utilities/results/try-for-result.ts";

type Convert = (key: string, value: unknown) => unknown;

/** Reads and writes JSON without throwing: `json.parse(text)`. */
export const json = {
  parse: withTryForResult((text: string, { reviver }: { readonly reviver?: Convert } = {}) =>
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
