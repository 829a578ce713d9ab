/*
 * Runs one starting text through edits by the user and by others, and checks both the merged text
 * and whether the two sides clashed.
 */
import { expect, it } from "vitest";
import { mergeYaml } from "./merge-yaml.ts";

const before = "size: 1\n";

it.each([
  ["another value", "size: 2 # mine\n", "size: 1\ntag: 2\n", "size: 2 # mine\ntag: 2\n", false],
  ["the same value", "size: 2\n", "size: 3\n", "size: 2\n", true],
  ["the same to the same", "size: 2\n", "size: 2\n", "size: 2\n", false],
  ["what the user has removed", "# none\n", "size: 3\n", "# none\n", true],
  ["a value that is gone", "size: 2\n", "", "size: 2\n", true],
  ["a new object", "new: { a: 1 }\n", "size: 1\nnew: { b: 2 }\n", "new: { a: 1, b: 2 }\n", false],
  ["a new list", "size: 1\nnew: [1]\n", "size: 1\nnew: [2]\n", "size: 1\nnew: [1]\n", true],
])(
  "keeps what the user has changed where others have changed %s",
  (_, mine, theirs, text, isClash) => {
    // In the first row both sides count: others only add `tag`, so size 2 stays with its comment
    // and nothing clashes.
    expect(mergeYaml(before, mine, theirs)).toEqual({ text, isClash });
  },
);

// The unusable text takes the user's place only, and that alone gives undefined.
it.each(["- 1", "a: [", "text"])("merges nothing with %j, which is no object", (text) => {
  expect(mergeYaml(before, text, before)).toBeUndefined();
});
