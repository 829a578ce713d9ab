/*
 * Joins seven parts with line breaks and expects exactly those back, though the list and some of
 * the fences hold blank lines.
 */
import { expect, it } from "vitest";
import { splitIntoBlocks } from "./markdown-blocks.ts";

it("splits a text where its parts read the same by themselves", () => {
  const parts = [
    "# Title\n",
    "A paragraph\nof two lines.\n",
    "1. One\n\n   with code\n\n2. Two\n",
    "```yaml\na: 1\n\nb: 2\n```\n",
    "~~~\n```\n\n~~~\n",
    "| a |\n|---|\n| 1 |\n",
    "```\nstill\n\nopen",
  ];

  expect(splitIntoBlocks(parts.join("\n"))).toEqual(parts);
});
