/*
 * Checks how values pass a validator, a transformer or a schema, and end as a Result. A validator
 * gives either a function that checks the value or an error, and an error skips all that would
 * follow. Where a validator or transformer is asynchronous, the outcome is a promise of that
 * Result.
 */
import { describe, expect, expectTypeOf, it } from "vitest";
import { z } from "zod";
import { type Result, result } from "#core/utilities/results/result.ts";
import {
  noopValidator,
  toValidatingTransformer,
  withValidation,
  withValidationAndTransformation,
} from "./validation.ts";

/**
 * Without "as const" the error's type would widen to string, and the type expected of validate
 * below would no longer match.
 */
const evenOnly = (number: number) =>
  number % 2 === 0 ? result.ok(() => {}) : result.error("odd" as const);

describe("withValidation", () => {
  it("hands the value to the check and lets it through", () => {
    // What the check returns is ignored: push gives the new length 1, yet the outcome still holds
    // 5.
    const checked: number[] = [];
    const validate = withValidation((_number: number) =>
      result.ok((number: number) => checked.push(number)),
    );

    expect(validate(5)).toEqual(result.ok(5));
    expect(checked).toEqual([5]);
    expect(withValidation(noopValidator)(5)).toEqual(result.ok(5));
  });

  it("passes the validator's error on, also from a promise", async () => {
    const validate = withValidation(async (number: number) => evenOnly(number));

    expect(withValidation(evenOnly)(3)).toEqual(result.error("odd"));
    expect(await validate(3)).toEqual(result.error("odd"));
    expectTypeOf(validate<number>).returns.toEqualTypeOf<Promise<Result<number, "odd">>>();
  });
});

describe("withValidationAndTransformation", () => {
  it("transforms only what is valid", () => {
    // 4 is even and becomes 2; 3 fails validation, so its error comes back and the transformer
    // isn't called.
    const halve = withValidationAndTransformation(evenOnly, (number) => number / 2);

    expect([halve(4), halve(3)]).toEqual([result.ok(2), result.error("odd")]);
  });

  // The validator is synchronous here, so the promise comes from the transformer alone, and the
  // Result is built around its awaited value.
  it("gives a promise where the transformer does", async () => {
    const halve = withValidationAndTransformation(evenOnly, async (number) => number / 2);
    const halved = halve(4);

    expect(halved).toBeInstanceOf(Promise);
    expect(await halved).toEqual(result.ok(2));
  });
});

describe("toValidatingTransformer", () => {
  const toGroup = toValidatingTransformer(
    z.object({
      groupId: z.string().min(1),
      size: z.number().default(1),
      link: z
        .string()
        .transform((text) => new URL(text))
        .optional(),
    }),
  );

  // The key that the schema doesn't know is dropped, the missing size gets its default of 1, and
  // the optional link stays away.
  it("gives what the schema makes of a value", () => {
    expect(toGroup({ groupId: "a", other: true })).toEqual(result.ok({ groupId: "a", size: 1 }));
  });

  // The second value fits the schema's text, but new URL("none") throws a TypeError. That error is
  // caught and handed over as it is, not wrapped in a ZodError.
  it.each([
    ["a value that does not fit", { groupId: "" }, z.ZodError],
    ["a transformation that throws", { groupId: "a", link: "none" }, TypeError],
  ])("gives the error of %s", (_name, value, expected) => {
    expect(toGroup(value)).toEqual({ isOk: false, error: expect.any(expected) });
  });
});
