/*
 * Both ids are above 2^53, where plain `Number` would round them to the same value.
 */
import { expect, it } from "vitest";
import { toDisplayId } from "./read-displays.ts";

it("tells two displays of one model apart", () => {
  expect(toDisplayId("21447284373160961")).not.toBe(toDisplayId("21447284373160960"));
});
