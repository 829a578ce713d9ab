/*
 * Takes one cell from unset to set, and checks reading, waiting and a refused second setting.
 */
import { expect, it } from "vitest";
import { createOnceCell } from "./once-cell.ts";

it("is set once, and waited for until then", async () => {
  const cell = createOnceCell<string | undefined>("some-cell");
  const waiting = cell.waitAndGet();

  expect(cell.get).toThrow('Tried to access "some-cell" before initialization');

  // Even `undefined` counts as a value, so the cell is set from here on.
  cell.initialize(undefined);

  expect(cell.get()).toBeUndefined();
  expect(await waiting).toBeUndefined();
  expect(() => cell.initialize("other")).toThrow('Tried to initialize "some-cell" more than once');
});
