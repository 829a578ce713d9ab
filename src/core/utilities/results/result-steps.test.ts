/*
 * Tests the steps that carry a Result through a pipeline, and `pipechain`, which strings steps
 * together. Each step is tried on an ok and on a failed Result, as it must act on one kind and
 * hand the other on. Synchronous and asynchronous callbacks are both covered, and some tests check
 * the inferred types as well.
 */
import { expect, expectTypeOf, it, vi } from "vitest";
import { pipeline } from "#core/utilities/functions/pipeline.ts";
import { pipechain } from "./pipechain.ts";
import { type Result, result } from "./result.ts";
import {
  onErrorResult,
  onOkResult,
  resultFlatten,
  resultTapOk,
  tapOnErrorResult,
  tapOnOkResult,
} from "./result-steps.ts";

const { ok, error } = result;
const failed = error("some-error");

// A mapper may give a plain value, a Result or a promise of either. Plain values keep the kind
// they came from: "some-error" has ten characters, so `onErrorResult` with `text.length` gives
// `error(10)`. A Result given by the mapper replaces the old one, and so can turn an error into an
// ok.
it.each<[string, (given: Result<number, string>) => unknown, whenOk: unknown, whenFailed: unknown]>(
  [
    ["onOkResult, plain", onOkResult((value) => value + 2), ok(5), failed],
    ["onOkResult, Result", onOkResult((value) => error(value)), error(3), failed],
    ["onOkResult, promise", onOkResult(async (value) => ok(value + 2)), ok(5), failed],
    ["onErrorResult, plain", onErrorResult((text) => text.length), ok(3), error(10)],
    ["onErrorResult, Result", onErrorResult((text) => ok(text)), ok(3), ok("some-error")],
    ["onErrorResult, promise", onErrorResult(async (text) => text.length), ok(3), error(10)],
  ],
)("%s", async (_, run, whenOk, whenFailed) => {
  // `await` leaves plain Results as they are, so synchronous and asynchronous rows share one
  // check.
  expect([await run(ok(3)), await run(failed)]).toEqual([whenOk, whenFailed]);
});

it("a mapper's Result and a plain value tell their types", () => {
  // The cast keeps the error type in play, which `ok(3)` alone would not mention.
  const found = ok(3) as Result<number, "not-found">;
  const mapped = pipeline(
    found,
    onOkResult((value) => (value > 2 ? ok(`${value}`) : error(value))),
    onErrorResult((failure) => [failure] as const),
  );

  // The error may be the original "not-found" or the number from the mapper, and the last step
  // wraps either in a tuple.
  expectTypeOf(mapped).toEqualTypeOf<Result<string, readonly ["not-found" | number]>>();
  expect(mapped).toEqual(ok("3"));
});

it("taps run in order, each only for its kind, and hand the Result on", () => {
  const seen = vi.fn();
  const taps = [
    (value: unknown) => seen("first", value),
    (value: unknown) => seen("second", value),
  ];
  const good = ok(3);

  // `toBe` shows that the very same Result comes back, not an equal one.
  expect(tapOnOkResult(...taps)(good)).toBe(good);
  expect(tapOnOkResult(...taps)(failed)).toBe(failed);
  expect(tapOnErrorResult(...taps)(good)).toBe(good);
  expect(tapOnErrorResult(...taps)(failed)).toBe(failed);
  expect(seen.mock.calls).toEqual([
    ["first", 3],
    ["second", 3],
    ["first", "some-error"],
    ["second", "some-error"],
  ]);
});

it("resultTapOk hands the same Result on, once an asynchronous side effect is done", async () => {
  const { promise, resolve } = Promise.withResolvers<void>();
  const settled = vi.fn();
  const good = ok(3);
  const tapped = Promise.resolve(resultTapOk(good, () => promise)).then(settled);

  // One microtask is enough for `settled` to run if the Result were handed on without waiting for
  // the side effect.
  await Promise.resolve();
  expect(settled).not.toHaveBeenCalled();

  resolve();
  await tapped;
  expect(settled.mock.calls[0]?.[0]).toBe(good);
  // What the side effect gives is dropped, and without a promise the Result is there at once.
  expect(resultTapOk(() => "no promise")(good)).toBe(good);
});

it.each([
  ["of none", [], ok([])],
  ["of ok ones", [ok(2), ok(1)], ok([2, 1])],
  ["with errors", [ok(2), error("first"), error("second")], error("first")],
])("resultFlatten %s", (_, results, expected) => {
  expect(resultFlatten<unknown, unknown>(results)).toEqual(expected);
});

it("a pipechain is synchronous until a step gives a promise", async () => {
  const chain = pipechain(3)
    .apply((value) => value + 1)
    .apply((value) => value * 2);
  // Each `apply` makes a new chain, so `chain` itself stays synchronous: (3 + 1) * 2 is 8. From
  // the async step on, later steps wait for the text "8", whose length is 1.
  const later = chain.apply(async (value) => `${value}`).apply((text) => text.length);

  expectTypeOf(later.toInner()).toEqualTypeOf<Promise<number>>();
  expect(chain.toInner()).toBe(8);
  expect(await later.toInner()).toBe(1);
  // A rejection inside a step surfaces only through the promise that `toInner` gives.
  await expect(
    later.apply(() => Promise.reject(new Error("some failure"))).toInner(),
  ).rejects.toThrow("some failure");
});
