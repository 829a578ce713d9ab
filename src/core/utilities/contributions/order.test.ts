/*
 * Checks sorting by order number and moving an item within that order. The first group runs the
 * sort and both reducers over one list with equal and absent numbers. The second moves entries of
 * a small map, built anew for each use because `reorderByIndex` writes into it, and then asks
 * `findNeighbours` directly.
 */
import { describe, expect, it } from "vitest";
import { firstByOrderNumber, lastByOrderNumber, orderByOrderNumber } from "./order.ts";
import { findNeighbours, getReorderedItem, reorderByIndex } from "./reorder.ts";

describe("order numbers", () => {
  const items = [
    { name: "a", orderNumber: 20 },
    { name: "b" },
    { name: "c", orderNumber: 10 },
    { name: "d", orderNumber: null },
    { name: "e", orderNumber: 10 },
  ];

  it("sort a copy, with equals in order and those without a number last", () => {
    expect(orderByOrderNumber(items).map(({ name }) => name)).toEqual(["c", "e", "a", "b", "d"]);
    expect(items[0]?.name).toBe("a");
  });

  it("find the first and the last, the later of equals", () => {
    // A tie goes to the next item: `e` beats `c` at 10, and below `d` beats `b`, as both lack a
    // number.
    expect(items.reduce(firstByOrderNumber).name).toBe("e");
    expect(items.reduce(lastByOrderNumber).name).toBe("d");
  });
});

describe("reordering", () => {
  const columns = () =>
    new Map([
      ["third", { orderNumber: 30 }],
      ["first", { orderNumber: 10 }],
      ["second", { orderNumber: 20 }],
    ]);

  // Indexes count places in the sorted order, not in the map, so 0 is `first`. From 0 to 1 it
  // lands between 20 and 30, at 25; from 0 to 2 nothing follows 30, so it gets 31.
  it.each([
    [0, 1, "first", 25],
    [0, 2, "first", 31],
    [1, 0, "second", 9],
    [2, 1, "third", 15],
  ])("from %i to %i", (fromIndex, toIndex, id, orderNumber) => {
    const items = columns();
    const moved: string[] = [];

    reorderByIndex({ fromIndex, toIndex, items, onFrom: (item) => moved.push(item.id) });

    expect(moved).toEqual([id]);
    expect(items).toEqual(columns().set(id, { orderNumber }));
  });

  it.each([
    [1, 1],
    [-1, 0],
    [0, 3],
  ])("does nothing from %i to %i", (fromIndex, toIndex) => {
    expect(getReorderedItem({ fromIndex, toIndex, items: columns() })).toBeUndefined();
  });

  it("takes the nearest neighbours, the first of equals, and none without a number", () => {
    const value = { orderNumber: 5 };
    const left = { orderNumber: 4 };
    const right = { orderNumber: 6 };
    const others = [
      { orderNumber: 1 },
      { orderNumber: 9 },
      { orderNumber: null },
      {},
      { ...value },
    ];
    // The copies come after the originals and sorting is stable, so `toBe` shows that the earlier
    // of equals is taken.
    const items = new Set([...others, left, right, { ...left }, { ...right }]);
    const neighbours = findNeighbours(items, value);

    expect(neighbours.left).toBe(left);
    expect(neighbours.right).toBe(right);
    expect(findNeighbours(items, undefined)).toEqual({});
  });
});
