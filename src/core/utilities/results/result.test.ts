import { describe, expect, expectTypeOf, it, vi } from "vitest";
import { pipeline } from "#core/utilities/functions/pipeline.ts";
import { type Result, result } from "./result.ts";
import { unwrapResult } from "./unwrap-result.ts";

const { ok, error } = result;
const failed = error("some-error");
const double = (value: number) => value * 2;

it.each([
  [true, "an ok one", ok(1)],
  [true, "one without a value", ok()],
  [true, "a failed one without an error", { isOk: false, error: undefined }],
  [false, "a missing value", { isOk: true }],
  [false, "a missing error", { isOk: false, value: 1 }],
  [false, "a key too many", { isOk: true, value: 1, error: undefined }],
  [false, "an unrelated third key", { isOk: true, value: 1, some: "thing" }],
  [false, "a text in place of the flag", { isOk: "true", value: 1 }],
  [false, "nothing", undefined],
  [false, "null", null],
  [false, "a function", () => {}],
])("isResult is %s for %s", (expected, _, value) => {
  expect(result.isResult(value)).toBe(expected);
});

it.each<[string, (given: Result<number, string>) => unknown, whenOk: unknown, whenFailed: unknown]>(
  [
    ["map", result.map(double), ok(6), failed],
    ["map, Result first", (given) => result.map(given, double), ok(6), failed],
    ["mapOr", result.mapOr(double, undefined), 6, undefined],
    ["mapOr, Result first", (given) => result.mapOr(given, double, undefined), 6, undefined],
    ["mapOrElse", result.mapOrElse(double, () => "other"), 6, "other"],
    ["mapError", result.mapError((text) => text.length), ok(3), error(10)],
    ["andThen", result.andThen((value) => error(value)), error(3), failed],
    ["orElse", result.orElse((text) => ok(text)), ok(3), ok("some-error")],
    ["mapAsync", result.mapAsync(async (value) => double(value)), ok(6), failed],
    ["andThenAsync", result.andThenAsync(async (value) => error(value)), error(3), failed],
    ["orElseAsync", result.orElseAsync(async (text) => ok(text)), ok(3), ok("some-error")],
  ],
)(
  "%s gives what it should, and promises only when asynchronous",
  async (name, run, ...expected) => {
    const outcomes = [run(ok(3)), run(failed)];

    expect(outcomes.map((outcome) => outcome instanceof Promise)).toEqual(
      Array(2).fill(name.endsWith("Async")),
    );
    expect(await Promise.all(outcomes)).toEqual(expected);
  },
);

it("side effects see only what is theirs, and tapping hands the Result on", () => {
  const seen = vi.fn();
  const good = ok(3);

  for (const given of [good, failed] satisfies Result<number, string>[]) {
    result.onOk((value) => seen("onOk", value))(given);
    result.onError((text) => seen("onError", text))(given);
    expect(result.tapError((text) => seen("tapError", text))(given)).toBe(given);
  }

  expect(seen.mock.calls).toEqual([
    ["onOk", 3],
    ["onError", "some-error"],
    ["tapError", "some-error"],
  ]);
});

it("adds context to an error, which stays as the cause", () => {
  const withContext = result.addContextToError("some context")(failed);

  expect(withContext).toEqual(error(new Error("some context", { cause: "some-error" })));
});

it("splits many Results into values and errors, in their order", () => {
  expect(result.split([ok(2), failed, ok(1), error("other")])).toEqual({
    values: [2, 1],
    errors: ["some-error", "other"],
  });
});

describe("in a pipeline", () => {
  type Pod = { readonly name: string };
  const findPod = async (name: string): Promise<Result<Pod, "not-found">> =>
    name === "some-pod" ? ok({ name }) : error("not-found");

  it("steps tell their types by themselves", async () => {
    const toName = (name: string) =>
      pipeline(
        findPod(name),
        result.map((pod) => pod.name),
        result.andThen((text) => (text.length > 3 ? ok(text) : error(text.length))),
        result.tapError((failure) => expectTypeOf(failure).toEqualTypeOf<"not-found" | number>()),
      );

    expectTypeOf(toName).returns.toEqualTypeOf<Promise<Result<string, "not-found" | number>>>();
    expect(await toName("some-pod")).toEqual(ok("some-pod"));
    expect(await toName("other-pod")).toEqual(error("not-found"));

    const name = pipeline(
      findPod("some-pod"),
      result.map((pod) => pod.name),
      unwrapResult,
    );

    expectTypeOf(name).toEqualTypeOf<Promise<string>>();
    expect(await name).toBe("some-pod");
  });
});
