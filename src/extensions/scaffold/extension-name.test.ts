/*
 * Checks that reserved words are refused whole, while a longer name that merely begins with one
 * passes.
 */
import { builtinModules } from "node:module";
import { expect, it } from "vitest";
import { isExtensionName } from "./extension-name.ts";

it("leaves the names alone that Node.js and Windows have themselves", () => {
  expect([...builtinModules, "con", "lpt1"].filter(isExtensionName)).toEqual([]);
  expect(isExtensionName("console-notes")).toBe(true);
});
