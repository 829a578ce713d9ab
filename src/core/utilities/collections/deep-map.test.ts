/*
 * Checks lookups by lists of keys where they are easily confused: the start of a longer list, a
 * value of undefined, a list that goes on past a value, and a DeepMap that is itself a value.
 */
import { expect, it } from "vitest";
import { DeepMap } from "./deep-map.ts";

it("keeps values under lists of keys", () => {
  const map = new DeepMap<string, unknown>([
    [["a", "b"], 1],
    [["a", "c", "d"], undefined],
    [["e"], new DeepMap([[["f"], "not a level"]])],
  ]);

  const facts = [["a"], ["a", "b"], ["a", "c", "d"], ["a", "d"], ["a", "b", "c"], ["e", "f"]].map(
    (keys) => [keys.join("."), map.has(keys as [string]), map.get(keys as [string])],
  );

  expect(facts).toEqual([
    ["a", true, undefined],
    ["a.b", true, 1],
    ["a.c.d", true, undefined],
    ["a.d", false, undefined],
    ["a.b.c", false, undefined],
    ["e.f", false, undefined],
  ]);
  expect([...map.keys()]).toEqual(["a", "e"]);

  map.clear();
  expect(map.has(["a", "b"])).toBe(false);
});
