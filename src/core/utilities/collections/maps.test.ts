/*
 * Checks the map helpers on plain, weak and observable maps. The insert functions are tested for
 * when they make a value and which one they return, the strict ones for their errors, and the
 * taking ones for what stays behind. MobX maps serve where a conversion or a reaction to a write
 * has to be seen.
 */
import { autorun, observable } from "mobx";
import { describe, expect, it, vi } from "vitest";
import {
  getOrInsert,
  getOrInsertMap,
  getOrInsertSetFor,
  getOrInsertWith,
  getOrInsertWithAsync,
  put,
  setAndGet,
  strictGet,
  strictSet,
  take,
  takeAll,
} from "./maps.ts";

describe("map functions", () => {
  it("insert only where the key is missing", () => {
    // The key is there though its value is `undefined`: `has` decides about inserting, not `get`.
    const map = new Map<string, number[] | undefined>([["held", undefined]]);
    const list: number[] = [];
    const makeList = vi.fn(() => list);

    expect(getOrInsert(map, "held", list)).toBeUndefined();
    expect(getOrInsertWith(map, "held", makeList)).toBeUndefined();
    expect(makeList).not.toHaveBeenCalled();
    expect(getOrInsert(map, "new", list)).toBe(list);
    expect(map.get("new")).toBe(list);
  });

  it("insert collections to be filled", () => {
    const counts = new Map<string, Map<string, number>>();
    const names = new WeakMap<object, Set<string>>();
    const namesOf = getOrInsertSetFor(names);
    const node = {};

    getOrInsertMap(counts, "a").set("x", 1);
    getOrInsertMap(counts, "a").set("y", 2);
    namesOf(node).add("one");
    namesOf(node).add("two");

    expect(counts.get("a")).toEqual(
      new Map([
        ["x", 1],
        ["y", 2],
      ]),
    );
    expect(names.get(node)).toEqual(new Set(["one", "two"]));
  });

  it("getOrInsertWithAsync answers each of two racing callers with its own value", async () => {
    const map = observable.map<string, string>();
    const seen: unknown[] = [];
    // Runs at once, which records the first `undefined`, and again whenever the value at "a"
    // changes.
    const stop = autorun(() => seen.push(map.get("a")));
    let calls = 0;
    const make = async (key: string) => {
      calls += 1;

      return `${key}${calls}`;
    };

    // Both calls find the key missing, as neither gets past its first `await` before the other has
    // started. So `make` runs twice.
    const race = [getOrInsertWithAsync(map, "a", make), getOrInsertWithAsync(map, "a", make)];

    // The first caller stores "a1" and reads it back without a pause, before the second overwrites
    // it with "a2". A later call finds "a2" and makes nothing.
    expect(await Promise.all(race)).toEqual(["a1", "a2"]);
    expect(await getOrInsertWithAsync(map, "a", make)).toBe("a2");
    expect(seen).toEqual([undefined, "a1", "a2"]);
    stop();
  });

  it("put gives the value as it was, setAndGet as the map holds it", () => {
    const map = observable.map<string, { readonly name: string }>();
    const value = { name: "a" };

    expect(put(map, "a", value)).toBe(value);
    // The observable map turns the plain object into an observable one, so what it holds is
    // another object than `value`.
    expect(setAndGet(map, "a", value)).toBe(map.get("a"));
    expect(setAndGet(map, "a", value)).not.toBe(value);
  });

  it("the strict ones refuse a wrong key by name", () => {
    const map = new Map<unknown, number>([["x", 1]]);
    const cyclic: Record<string, unknown> = {};
    cyclic.self = cyclic;

    expect(strictGet(strictSet(map, "y", 2), "y")).toBe(2);
    expect(() => strictSet(map, "x", 2)).toThrow(new TypeError('Map already contains key: "x"'));
    // The check comes before the write, so a refused key keeps its old value.
    expect(map.get("x")).toBe(1);
    expect(() => strictGet(map, { id: 1 })).toThrow(
      new TypeError('Map does not contains key: {"id":1}'),
    );
    // `JSON.stringify` throws on a cycle, and the message falls back to `String(key)` so that the
    // error about the key is not lost.
    expect(() => strictGet(map, cyclic)).toThrow("Map does not contains key: [object Object]");
  });

  it("take what they give out of the map", () => {
    const map = new Map([
      ["a", 1],
      ["b", 2],
      ["c", 3],
    ]);

    expect(take(map, "a")).toBe(1);
    expect(take(map, "a")).toBeUndefined();
    // The spread asks on until the end, so the last pair is removed, too. A caller that stopped at
    // "b" would leave "b" and "c" in the map.
    expect([...takeAll(map)]).toEqual([
      ["b", 2],
      ["c", 3],
    ]);
    expect(map.size).toBe(0);
  });
});
