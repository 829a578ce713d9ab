/*
 * Checks `CompositeMap` and its size-limited variant through their public methods: look-up,
 * listing, deletion by key or prefix, and eviction. Objects as parts of keys recur throughout,
 * since their entries can be found but not listed. Each test builds its own map, so none depends
 * on another.
 */
import { describe, expect, it } from "vitest";
import { CompositeMap } from "./composite-map.ts";
import { LruCompositeMap } from "./lru-composite-map.ts";

describe("CompositeMap", () => {
  it("keeps a key and those that begin with it apart", () => {
    const map = new CompositeMap([
      [["a"], 1],
      [["a", "b"], 2],
      [["c", "d"], 3],
    ]);
    const deleted: number[] = [];

    expect([...map.entries()]).toEqual([
      [["a"], 1],
      [["a", "b"], 2],
      [["c", "d"], 3],
    ]);
    expect(map.deleteByPrefix(["a"], (value) => deleted.push(value))).toBe(true);
    expect(deleted).toEqual([1, 2]);
    expect([...map.keys()]).toEqual([["c", "d"]]);
    // ["c"] is only a step on the way to ["c", "d"] and holds no value, so there is nothing to
    // delete.
    expect(map.delete(["c"])).toBe(false);
    expect(map.delete(["c", "d"])).toBe(true);
    expect([...map.values()]).toEqual([]);
  });

  it("holds objects weakly, and so can't list what is below them", () => {
    const key = {};
    const map = new CompositeMap([[[key, "x"], 1]]);
    const deleted: number[] = [];

    expect(map.get([key, "x"])).toBe(1);
    expect(map.has([{}, "x"])).toBe(false);
    expect([...map.entries()]).toEqual([]);
    // The result is true because a branch below `key` was cut off, although the callback hears of
    // no value in it.
    expect(map.deleteByPrefix([key], (value) => deleted.push(value))).toBe(true);
    expect(deleted).toEqual([]);
    expect(map.has([key, "x"])).toBe(false);
  });

  it("leaves what is beside a deleted key, also below objects", () => {
    const key = {};
    const map = new CompositeMap<number>([
      [["a", 1], 1],
      [["a", 2], 2],
      [["a", key, 3], 3],
    ]);

    map.delete(["a", 1]);
    expect(map.get(["a", 2])).toBe(2);
    // This empties the strong maps below "a". The node still has to stay, or ["a", key, 3] would
    // be lost with it.
    map.delete(["a", 2]);
    expect(map.get(["a", key, 3])).toBe(3);
  });

  it("refuses what is no key", () => {
    const map = new CompositeMap();

    expect(() => map.set([], 1)).toThrow(new TypeError("Keys must be at least length 1"));
    expect(() => map.get("a" as never)).toThrow(new TypeError("Expected key to be an array"));
    // Only `set` throws for an empty key; reading and deleting treat it as absent.
    expect([map.get([]), map.has([]), map.delete([])]).toEqual([undefined, false, false]);
  });
});

describe("LruCompositeMap", () => {
  it("drops what was used longest ago", () => {
    const evicted: unknown[] = [];
    const map = new LruCompositeMap<number>(2, {
      onEvict: (value, key) => evicted.push([value, key]),
    });

    map.set(["a"], 1).set(["b"], 2);
    // `get` makes "a" the most recently used, while `has` does not count as use. With room for
    // two, "c" therefore pushes out "b".
    map.get(["a"]);
    map.has(["b"]);
    map.set(["c"], 3);

    expect(evicted).toEqual([[2, ["b"]]]);
    expect([...map.keys()]).toEqual([["a"], ["c"]]);
  });

  it("forgets what is deleted by its prefix, also below objects", () => {
    const evicted: number[] = [];
    const key = {};
    const map = new LruCompositeMap<number>(2, { onEvict: (value) => evicted.push(value) });

    map.set([key, "a"], 1).set([key, "b"], 2);
    expect(map.deleteByPrefix([key])).toBe(true);
    // The two deleted keys no longer count towards the limit of 2, so "c" and "d" fit without an
    // eviction. Only "e" then pushes out "c", whose value is 3.
    map.set(["c"], 3).set(["d"], 4);

    expect(evicted).toEqual([]);
    map.set(["e"], 5);
    expect(evicted).toEqual([3]);
  });
});
