/*
 * Checks the initials made from names with separators, brackets, flags or nothing at all.
 */
import { expect, it } from "vitest";
import { computeDefaultShortName } from "./short-name.ts";

// Spaces are tried first, then dashes, and "@" last, so "admin@dev-east" splits into "admin@dev"
// and "east", which gives "ae".
it.each([
  ["my cluster", "mc"],
  ["production", "pr"],
  ["dev-east-1", "de1"],
  ["admin@staging", "as"],
  ["admin@dev-east", "ae"],
  ["a b c d", "abc"],
  ["(x)", "x"],
  ["[minikube] local/test", "mlt"],
  ["-", ""],
  ["", ""],
  ["🇫🇮🇩🇪 e\u0301te\u0301", "🇫🇮e\u0301"],
  ["🇫🇮🇩🇪🇸🇪", "🇫🇮🇩🇪"],
])("shortens %j to %j", (name, shortName) => {
  expect(computeDefaultShortName(name)).toBe(shortName);
});

it("takes no more words than asked", () => {
  expect(computeDefaultShortName("a b c d", 2)).toBe("ab");
});
