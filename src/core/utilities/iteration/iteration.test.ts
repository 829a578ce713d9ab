/*
 * Tests the functions of `iter` and the chains it makes, mostly by comparing what comes out with
 * plain arrays. An endless generator stands in for long input, so a function that reads further
 * than it needs would hang instead of passing. Where order or laziness matters, the callbacks
 * write to a log, and that log is compared.
 */
import { describe, expect, expectTypeOf, it } from "vitest";
import { isString } from "#core/utilities/values/guards.ts";
import { iter } from "./iteration.ts";

function* endless() {
  for (let number = 1; ; number += 1) {
    yield number;
  }
}

describe("iter", () => {
  const mixed = [0, 1, "", "a", null, undefined, false] as const;

  // The iterables are made while the tests are being collected, but their generators run only when
  // a test spreads them. Each can be spread once, so no two rows share one.
  it.each<[string, Iterable<unknown>, readonly unknown[]]>([
    ["filterMap", iter.filterMap(mixed, (item) => item), [1, "a"]],
    ["filterMapStrict", iter.filterMapStrict(mixed, (item) => item), [0, 1, "", "a", false]],
    ["filterFlatMap", iter.filterFlatMap([0, 1, 2], (item) => item > 1 && [0, item, null]), [2]],
    ["flatMap", iter.flatMap([1, 2], (item) => [item, -item]), [1, -1, 2, -2]],
    ["concat", iter.concat([1], new Set(["a"]), []), [1, "a"]],
    ["take", iter.take(endless(), 2), [1, 2]],
    ["take of none", iter.take(endless(), 0), []],
    ["take of more than there are", iter.take([1], 3), [1]],
    ["intersperse", iter.intersperse(["a", "b", "c"], "-"), ["a", "-", "b", "-", "c"]],
    [
      "intersperseFilterWith",
      iter.intersperseFilterWith([null, "a", undefined, "b"], () => "-"),
      ["a", "-", "b"],
    ],
    [
      "zip",
      iter.zip([1, 2, 3], ["a", "b"]),
      [
        [1, "a"],
        [2, "b"],
      ],
    ],
    ["zip of nothing", iter.zip(), []],
    ["newEmpty", iter.newEmpty(), []],
  ])("%s", (_name, items, expected) => {
    expect([...items]).toEqual(expected);
  });

  it("finds what it is asked for, and reads no further", () => {
    const isBig = (number: number) => number > 2;

    expect(iter.find(endless(), isBig)).toBe(3);
    expect(iter.some(endless(), isBig)).toBe(true);
    // The very first number, 1, is not above 2, which settles the answer.
    expect(iter.every(endless(), isBig)).toBe(false);
    expect(iter.first(endless())).toBe(1);
    // The index counts from 0, so index 4 is the fifth number.
    expect(iter.nth(endless(), 4)).toBe(5);
    expect(iter.nth([1], 4)).toBeUndefined();
    expect(iter.find([1, 2], isBig)).toBeUndefined();
    expectTypeOf(iter.find([1, "a"], isString)).toEqualTypeOf<string | undefined>();
  });

  it("lets go of every iterable once zip has reached the end of one", () => {
    const released: string[] = [];

    function* numbers(name: string, count: number) {
      try {
        yield* iter.take(endless(), count);
      } finally {
        released.push(name);
      }
    }

    // The first round gives `[1, 1]`. In the second, "long" gives 2 but "short" is done, so `zip`
    // stops and calls `return` on both iterators, which runs the `finally` of "long" while it
    // still has items left.
    expect([...iter.zip(numbers("long", 5), numbers("short", 1))]).toEqual([[1, 1]]);
    // Sorted because "short" ends by itself before "long" is closed, and that order is of no
    // interest here.
    expect(released.sort()).toEqual(["long", "short"]);
  });

  it("counts items by their text, also those named like an object's own members", () => {
    // The number 1 and the text "1" become the same key, hence 2. "constructor" starts from
    // nothing because the counting is done in a map, not in an object that inherits such a name.
    expect(iter.countBy(["a", "constructor", "a", 1, "1"])).toEqual({ a: 2, constructor: 1, 1: 2 });
  });

  it("nFircate deals items out by a field", () => {
    type Subject = { kind: "User"; name: string } | { kind: "Group"; size: number } | { kind: "" };
    const subjects: Subject[] = [
      { kind: "Group", size: 1 },
      { kind: "" },
      { kind: "Group", size: 2 },
    ];
    // The subject with the empty kind is in neither list, and "User" gets an empty list although
    // no subject has it.
    const [users, groups] = iter.nFircate(subjects, "kind", ["User", "Group"]);

    expect(users).toEqual([]);
    expect(groups.map(({ size }) => size)).toEqual([1, 2]);
    expect(() => iter.nFircate(subjects, "kind", ["User", "User"])).toThrow(
      new TypeError("Duplicate parts entries"),
    );
  });
});

describe("a chain", () => {
  it("does nothing before its end, and then one item after the other", () => {
    const log: string[] = [];
    const chain = iter
      .chain(endless())
      .tap((item) => log.push(`read ${item}`))
      .filter((item) => item % 2)
      .map((item) => item * 10)
      .concat([0])
      .take(2);

    expect(log).toEqual([]);
    chain.forEach((item) => {
      log.push(`got ${item}`);
    });
    // 2 is read but filtered out. After 30 the chain has its two items and ends at once, so there
    // is no "read 4", and the 0 that was added behind the endless numbers is never reached.
    expect(log).toEqual(["read 1", "got 10", "read 2", "read 3", "got 30"]);
  });

  it("ends in what is needed", () => {
    // Makes a new chain for each check, since a chain can be walked only once.
    const letters = () => iter.chain(["a", "b", "a"]);

    expect(letters().count()).toEqual({ a: 2, b: 1 });
    expect(
      letters()
        .counts()
        .filter(([, count]) => count > 1)
        .toArray(),
    ).toEqual([["a", 2]]);
    expect(letters().toSet()).toEqual(new Set(["a", "b"]));
    expect(letters().join("+")).toBe("a+b+a");
    expect(letters().collect(Array.from)).toEqual(["a", "b", "a"]);
    expect(iter.chain([1, 5, 3]).fold(Math.max)).toBe(5);
    // With no starting value given, there is nothing to return for an empty chain.
    expect(iter.chain<number>([]).fold(Math.max)).toBeUndefined();
  });

  it("gathers pairs in a map of lists", () => {
    const pairs: [string, number][] = [
      ["a", 1],
      ["b", 2],
      ["a", 3],
    ];
    const gathered = iter.chain(pairs).toMap();

    expect(gathered).toEqual(
      new Map([
        ["a", [1, 3]],
        ["b", [2]],
      ]),
    );
    expectTypeOf(gathered).toEqualTypeOf<Map<string, number[]>>();
  });

  it("applies its functions one after the other, also to items that can be read once", () => {
    const log: string[] = [];

    iter
      .chain(["x", "y"])
      .map((name) => (item: number) => log.push(`${name}${item}`))
      .applyForEach(iter.take(endless(), 2));

    // The second function gets both numbers too, although the generator behind them was used up
    // for the first.
    expect(log).toEqual(["x1", "x2", "y1", "y2"]);
  });
});
