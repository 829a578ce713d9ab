/*
 * Checks that conditions are evaluated when the made function is called, not when it is made.
 */
import { expect, it, vi } from "vitest";
import { If, IfTrue } from "./conditions.ts";

it("acts only on a condition that holds when it is called", () => {
  const act = vi.fn(() => "acted");
  let isOpen = false;
  const actIfOpen = If(() => isOpen, act);

  expect([actIfOpen(), If("", act)(), IfTrue(act)(0)]).toEqual([undefined, undefined, undefined]);
  expect(act).not.toHaveBeenCalled();

  isOpen = true;
  // `map` passes an item, index and array, but none of them reach `act`.
  expect(["some-id"].map(actIfOpen)).toEqual(["acted"]);
  expect(IfTrue(act)(() => isOpen)).toBe("acted");
  expect(act.mock.calls).toEqual([[], []]);
});
