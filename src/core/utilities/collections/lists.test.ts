/*
 * Checks the list and tuple helpers on small literal lists, above all at their edges: empty input,
 * a separator at the end, lists of unequal length. Values are compared at run time, while
 * `expectTypeOf` leaves its checks to the type checker.
 */
import { describe, expect, expectTypeOf, it } from "vitest";
import { addSeparator, array, includes } from "./lists.ts";
import { tuple } from "./tuples.ts";

describe("list functions", () => {
  it("includes never finds a missing value", () => {
    expect(includes(["a", undefined], "a")).toBe(true);
    // The list does hold `undefined`, but `isDefined` is asked before the list is searched.
    expect(includes(["a", undefined], undefined)).toBe(false);
  });

  it("addSeparator makes each separator for its two neighbours", () => {
    const add = (items: readonly number[]) =>
      addSeparator((left, right) => `${left}<${right}`, items);

    expect(add([1, 2, 3])).toEqual([1, "1<2", 2, "2<3", 3]);
    expect(add([])).toEqual([]);
  });

  it("array fills, parts and reads backwards", () => {
    expect(array.filled(2, "a")).toEqual(["a", "a"]);
    // Each separator opens a new part, so two separators give three parts and the one at the end
    // leaves an empty part.
    expect(array.split(["a", "-", "b", "c", "-"], "-")).toEqual([["a"], ["b", "c"], []]);
    expect([...array.valuesReversed([1, 2, 3])]).toEqual([3, 2, 1]);
  });
});

describe("tuple functions", () => {
  it("zip ends with what the longer lists have left", () => {
    const zipped = tuple.zip([1, 2, 3], ["a", "b"]);

    // Read by hand, since a spread would drop the return value. The shorter list ends it after two
    // pairs, and `slice(2)` leaves `[3]` and `[]`.
    expect([zipped.next(), zipped.next(), zipped.next()]).toEqual([
      { done: false, value: [1, "a"] },
      { done: false, value: [2, "b"] },
      { done: true, value: [[3], []] },
    ]);
    expect([...tuple.zip()]).toEqual([]);
  });

  it("know the lengths and types of their lists", () => {
    expect(tuple.from("a", 1)).toEqual(["a", 1]);
    expectTypeOf(tuple.from("a", 1)).toEqualTypeOf<[string, number]>();
    expectTypeOf(tuple.filled(2, "a")).toEqualTypeOf<[string, string]>();
  });
});
