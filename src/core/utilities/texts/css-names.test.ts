/*
 * Pins down how mixed arguments become one class string: repeats collapse, while falsy flags,
 * numbers and blanks leave nothing.
 */
import { expect, it } from "vitest";
import { cssNames } from "./css-names.ts";

it("joins class names once each", () => {
  expect(cssNames("a", { b: true, c: false }, ["d", ["a"]], null, 5, " e ")).toBe("a b d e");
  expect(cssNames("a  b", { "b c": 1 }, undefined, false, "")).toBe("a b c");
  expect(cssNames()).toBe("");
});
