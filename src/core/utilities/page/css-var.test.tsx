/*
 * Tests `cssVar` on the page's body, writing one property in several forms and reading it back.
 */
import { expect, it } from "vitest";
import { cssVar } from "./css-var.ts";

it("reads and writes the style properties of an element", () => {
  const variables = cssVar(document.body);
  // The template takes the text through `toString`, the plus sign the number through `valueOf`.
  const read = (name: string) => [`${variables.get(name)}`, +variables.get(name)];

  variables.set("--row-height", 12);
  expect(read("--row-height")).toEqual(["12px", 12]);

  variables.set("--row-height", 0);
  expect(read("--row-height")).toEqual(["0px", 0]);

  variables.set("--row-height", " 1.5em ");
  expect(read("--row-height")).toEqual(["1.5em", 1.5]);

  variables.set("--row-height", "");
  expect(read("--row-height")).toEqual(["", Number.NaN]);
});
