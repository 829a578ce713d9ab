/*
 * Checks the pipelines both at run time and in their types: when a result comes at once or as a
 * promise, and what ends the steps early. The box helpers are generic steps, which show that types
 * are inferred from one step to the next.
 */
import { filter, map } from "es-toolkit/fp";
import { describe, expect, expectTypeOf, it, vi } from "vitest";
import { flow, pipeline, pipelineBreak, safePipeline } from "./pipeline.ts";

type Box<Value> = { readonly value: Value };

const inBox = <Value>(value: Value): Box<Value> => ({ value });
const mapBox =
  <Value, Mapped>(mapper: (value: Value) => Mapped) =>
  (box: Box<Value>): Box<Mapped> => ({ value: mapper(box.value) });
const openBox = <Value>(box: Box<Value>): Value => box.value;

const double = (value: number) => value * 2;
const addOneLater = async (value: number) => value + 1;

describe("pipeline", () => {
  it("gives the last step's result, at once when no step gives a promise", () => {
    const result = pipeline(
      [1, 2, 3],
      filter((item) => item > 1),
      map((item) => `${item}`),
      inBox,
      mapBox((items) => items.length),
      openBox,
    );

    // The type must be a plain number, not a promise, since no step here is asynchronous.
    expectTypeOf(result).toEqualTypeOf<number>();
    expect(result).toBe(2);
  });

  it("waits for promises between the steps, also for the one it starts with", async () => {
    // The value goes from 2 to 4, then 5, then 10. Once a promise appears, each later step is
    // chained onto it, so the result stays a promise even though the last steps are synchronous.
    const result = pipeline(Promise.resolve(2), double, addOneLater, double, inBox, openBox);

    expectTypeOf(result).toEqualTypeOf<Promise<number>>();
    expect(result).toBeInstanceOf(Promise);
    await expect(result).resolves.toBe(10);
  });

  it("waits for promises of other makes", async () => {
    // Has only a `then`, so it is recognised by that method and not by its class.
    const thenable: PromiseLike<number> = {
      // biome-ignore lint/suspicious/noThenProperty: a promise that is not a native one is the point
      then: (resolve) => Promise.resolve(3).then(resolve),
    };

    await expect(pipeline(thenable, double)).resolves.toBe(6);
  });

  it("skips the steps after a rejection", async () => {
    const later = vi.fn();

    await expect(
      pipeline(1, () => Promise.reject(new Error("some failure")), later),
    ).rejects.toThrow("some failure");
    expect(later).not.toHaveBeenCalled();
  });

  it("ends at a step that gives the break", async () => {
    const later = vi.fn((value: number) => `${value}`);
    // Gives the break only above the limit: with a limit of 1, the value 2 ends the pipeline.
    const breakAbove = (limit: number) => (value: number) =>
      value > limit ? pipelineBreak : value;

    const result = pipeline(2, breakAbove(1), later, inBox);
    // The break arrives inside a promise here, so it can be compared only after the promise has
    // resolved.
    const promised = pipeline(2, async (value) => breakAbove(1)(value), later);

    expectTypeOf(result).toEqualTypeOf<Box<string> | typeof pipelineBreak>();
    // The break stays in the result type, so callers have to tell it from a real outcome.
    expectTypeOf(promised).toEqualTypeOf<Promise<string | typeof pipelineBreak>>();
    expect(result).toBe(pipelineBreak);
    await expect(promised).resolves.toBe(pipelineBreak);
    expect(later).not.toHaveBeenCalled();
  });
});

it("a safe pipeline ends at the first step that gives nothing", () => {
  const names = new Map([["some-id", "some-name"]]);
  const nameLengthOf = (id: string) =>
    safePipeline(
      id,
      (key) => names.get(key),
      (name) => name.length,
    );

  expectTypeOf(nameLengthOf).returns.toEqualTypeOf<number | undefined>();
  expect(nameLengthOf("some-id")).toBe(9);
  // The lookup gives `undefined`, so the step that reads `length` is not called.
  expect(nameLengthOf("some-other-id")).toBeUndefined();
});

it("a flow passes each value it is given through its steps", async () => {
  const run = flow(double, addOneLater, inBox);

  expectTypeOf(run).toEqualTypeOf<(value: number) => Promise<Box<number>>>();
  // Both runs share the same steps but no state: 1 becomes 2 and then 3, while 2 becomes 4 and
  // then 5.
  await expect(Promise.all([run(1), run(2)])).resolves.toEqual([{ value: 3 }, { value: 5 }]);
});
