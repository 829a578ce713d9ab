/*
 * Checks `getLineEdits` with single letters as lines: first the exact edits, written as
 * "start-end:lines", then that applying them to the old text gives the new one.
 */
import { expect, it } from "vitest";
import { getLineEdits } from "./line-edits.ts";

it.each([
  ["abcdef", "abcdef", []],
  ["abcdef", "aXcdYZf", ["1-2:X", "4-5:YZ"]],
  ["abcdef", "abxcdef", ["2-2:x"]],
  ["abcdef", "bcde", ["0-1:", "5-6:"]],
  ["", "ab", ["0-0:ab"]],
  ["aXa", "a", ["1-3:"]],
])("turns %j into %j where they differ", (before, after, expected) => {
  const edits = getLineEdits([...before], [...after]);

  expect(edits.map(({ start, end, lines }) => `${start}-${end}:${lines.join("")}`)).toEqual(
    expected,
  );
  const lines = [...before];

  // From the last to the first, as all positions count in the old text, and an earlier splice
  // would shift the later ones.
  for (const edit of edits.toReversed()) {
    lines.splice(edit.start, edit.end - edit.start, ...edit.lines);
  }

  expect(lines.join("")).toBe(after);
});
