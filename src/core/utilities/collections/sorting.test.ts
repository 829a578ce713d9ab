/*
 * Checks the comparators and the sorting functions built on them, mostly with input whose order
 * tells a stable sort from a mere reversal. Names or versions are read off the sorted items to
 * keep the expectations short.
 */
import { describe, expect, it } from "vitest";
import {
  byValue,
  Ordering,
  orderBy,
  rectifyOrdering,
  sortBySemverVersion,
  sortCompare,
} from "./sorting.ts";

describe("sorting", () => {
  it.each([
    [1, 2, "LESS"],
    ["b", "a", "GREATER"],
    ["a", "a", "EQUAL"],
    [Number.NaN, Number.NaN, "GREATER"],
  ] as const)("sortCompare of %j and %j", (left, right, expected) => {
    // `NaN` is neither less than nor equal to itself, so it falls through to "GREATER". The lookup
    // turns the number back into its name.
    expect(Ordering[sortCompare<unknown>(left, right)]).toBe(expected);
  });

  it("rectifyOrdering turns round for desc only", () => {
    const both = (ordering: Ordering) => [
      rectifyOrdering(ordering, "asc"),
      rectifyOrdering(ordering, "desc"),
    ];

    // `toEqual` tells 0 from -0, so a plain negation would fail in the middle row.
    expect([both(-1), both(0), both(1)]).toEqual([
      [-1, 1],
      [0, 0],
      [1, -1],
    ]);
  });

  it("orderBy sorts a copy, keeping equal items in order either way", () => {
    const pods = [
      { name: "a", restarts: 1 },
      { name: "b", restarts: 10 },
      { name: "c", restarts: 1 },
      { name: "d" },
    ];
    const names = (sorted: typeof pods) => sorted.map(({ name }) => name).join("");

    expect(names(orderBy("restarts", "asc")(pods))).toBe("acbd");
    // Not "acbd" backwards: a and c are equal and stay in order, while d, without a value, moves
    // from last to first.
    expect(names(orderBy("restarts", "desc")(pods))).toBe("dbac");
    expect(names(orderBy((pod: { name: string }) => pod.name, "desc")(pods))).toBe("dcba");
    expect(names(pods)).toBe("abcd");
    expect(names(pods.slice(0, 3).sort(byValue(({ restarts = 0 }) => -restarts)))).toBe("bac");
  });

  it("sortBySemverVersion puts the newest first and what has no version last", () => {
    const charts = ["1.2.0", "release-1.10.0", "latest", "beta", "v2"].map((version) => ({
      version,
    }));

    // Versions compare by number, so 1.10.0 is newer than 1.2.0, and "v2" is read as 2.0.0. "beta"
    // and "latest" have no digits to read and are sorted by text.
    expect(sortBySemverVersion(charts).map(({ version }) => version)).toEqual([
      "v2",
      "release-1.10.0",
      "1.2.0",
      "beta",
      "latest",
    ]);
  });
});
