import { describe, expect, expectTypeOf, it } from "vitest";
import { type Result, result } from "./result.ts";
import {
  withTryForFormalError,
  withTryForResult,
  withTryForResultUnless,
} from "./try-for-result.ts";
import { withThrownErrors } from "./unwrap-result.ts";

const failure = new RangeError("some failure");

const halve = (value: number) => {
  if (value % 2) {
    throw failure;
  }

  return value / 2;
};
const halveLater = async (value: number) => halve(value);

describe("trying for a Result", () => {
  it("turns values and errors into Results, at once for a synchronous function", async () => {
    expect(withTryForResult(halve)(4)).toEqual(result.ok(2));
    expect(withTryForResult(halve)(3)).toEqual(result.error(failure));

    expect(withTryForResult(halveLater)(4)).toBeInstanceOf(Promise);
    expect(await withTryForResult(halveLater)(4)).toEqual(result.ok(2));
    expect(await withTryForResult(halveLater)(3)).toEqual(result.error(failure));
  });

  it("knows the function's types, and nothing of what may be anything", () => {
    expectTypeOf(withTryForResult(halve)(4)).toEqualTypeOf<Result<number>>();
    expectTypeOf(withTryForResult(halveLater)(4)).toEqualTypeOf<Promise<Result<number>>>();
    expectTypeOf(withTryForResult(JSON.parse)("1")).toEqualTypeOf<Result<unknown>>();
  });

  it("lets errors pass that no predicate holds for", async () => {
    const tryFor = (...expected: readonly ErrorConstructor[]) =>
      withTryForResultUnless(...expected.map((kind) => (error: unknown) => error instanceof kind));

    expect(tryFor(TypeError, RangeError)(halve)(3)).toEqual(result.error(failure));
    expect(() => tryFor(TypeError)(halve)(3)).toThrow(failure);
    await expect(tryFor(TypeError)(halveLater)(3)).rejects.toBe(failure);
  });

  it("makes thrown errors into formal ones", async () => {
    const toFormal = (error: unknown, [value]: readonly [number]) =>
      `${value}: ${(error as Error).message}`;

    expect(withTryForFormalError(halve, toFormal)(4)).toEqual(result.ok(2));
    expect(withTryForFormalError(halve, toFormal)(3)).toEqual(result.error("3: some failure"));
    expect(await withTryForFormalError(halveLater, toFormal)(3)).toEqual(
      result.error("3: some failure"),
    );
  });
});

it("withThrownErrors throws what trying had caught", async () => {
  const thrown = withThrownErrors(withTryForResult(halve));
  const thrownLater = withThrownErrors(withTryForResult(halveLater));

  expect(thrown(4)).toBe(2);
  expect(() => thrown(3)).toThrow(failure);
  expect(await thrownLater(4)).toBe(2);
  await expect(thrownLater(3)).rejects.toBe(failure);
});
