/*
 * Checks that names survive the way to a file and back, including those that a file system would
 * treat specially, and that foreign files are not taken for own ones.
 */
import { expect, it } from "vitest";
import { fromFileName, toFileName } from "./file-names.ts";

it.each([
  ["recent-searches_2.old", "recent-searches_2.old"],
  ["some:feature/ü", "some%3Afeature%2F%C3%BC"],
  ["100%", "100%25"],
  [".", "%2E"],
  ["..", "%2E%2E"],
  ["notes~", "notes%7E"],
  ["con.text", "%63on.text"],
  ["context", "context"],
])("names a file after %j, and back", (text, name) => {
  expect(toFileName(text)).toBe(name);
  expect(fromFileName(name)).toBe(text);
});

it("knows the files of others", () => {
  // "%61" decodes to "a", but "a" would be written plainly, so the way back does not match.
  expect([".DS_Store", "a~", "%", "a b", "%61"].filter((name) => fromFileName(name))).toEqual([]);
});
