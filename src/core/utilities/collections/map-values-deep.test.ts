/*
 * Runs `mapValuesDeep` with small mappers to show the order of its visits, where promises surface
 * and how cycles end.
 */
import { expect, it, vi } from "vitest";
import { mapValuesDeep } from "./map-values-deep.ts";

it("maps objects and lists, and what they were mapped to, down to the last value", () => {
  const createdAt = new Date(0);
  const how = vi.fn((value: unknown) => (value === "pods" ? { kind: "pod-list" } : value));

  expect(mapValuesDeep(how)({ a: ["pods", undefined, 1], createdAt })).toEqual({
    a: [{ kind: "pod-list" }, 1],
    createdAt,
  });
  // Indexes are those of the list before `undefined` is left out, so 1 is visited at "2" though it
  // ends up second. "kind" is visited because "pods" became an object, while the date has no paths
  // below it.
  expect(how.mock.calls.map(([, path]: readonly unknown[]) => path)).toEqual([
    [],
    ["a"],
    ["a", "0"],
    ["a", "0", "kind"],
    ["a", "1"],
    ["a", "2"],
    ["createdAt"],
  ]);
});

it("waits for the promises within a level", async () => {
  const how = (value: unknown) => (value === 1 ? Promise.resolve({ one: "1" }) : value);

  await expect(mapValuesDeep(how, [1, 2])).resolves.toEqual([{ one: "1" }, 2]);
  // The promise is awaited by the list that holds it, not by the object around that list.
  expect(mapValuesDeep(how, { some: [1, 2] })).toEqual({ some: expect.any(Promise) });
});

it("refuses to go round in circles", () => {
  const thing = { some: { thing: {} } };
  thing.some.thing = thing;

  expect(() => mapValuesDeep((value) => value, thing)).toThrow(
    'Cycle encountered when mapping path: "some.thing"',
  );
});
