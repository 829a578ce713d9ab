/*
 * Checks the tokens of short expressions by their kinds, including malformed ones, and that no
 * character gets lost.
 */
import { expect, it } from "vitest";
import { tokenizeCel } from "./tokenize-cel.ts";

// In "1.2.3", the first number takes "1.2" and the next starts at the dot. In "0x", no hex digit
// follows, so "0" is a number and "x" an identifier.
it.each([
  ["", ""],
  [
    "pods.exists(p, p > 1)",
    "identifier punctuation macro punctuation identifier punctuation whitespace identifier whitespace operator whitespace number punctuation",
  ],
  ["exists", "identifier"],
  [
    "size \n (object.x)",
    "function whitespace punctuation policy-var punctuation identifier punctuation",
  ],
  ["object(null)", "policy-var punctuation keyword punctuation"],
  [
    "1.5u 5u 0xFu 1.2.3 0x",
    "number identifier whitespace number whitespace number whitespace number number whitespace number identifier",
  ],
  ["-1 & 2", "operator number whitespace unknown whitespace number"],
  [`rb"a\\"b" 'c`, "string whitespace unknown identifier"],
  ["ä", "unknown"],
])("splits %j", (source, kinds) => {
  const tokens = tokenizeCel(source);

  expect(tokens.map(({ kind }) => kind).join(" ")).toBe(kinds);
  expect(tokens.map(({ value }) => value).join("")).toBe(source);
});
