/*
 * Checks the cutting of long texts at the byte limit: what fits stays whole, what is cut ends
 * between two characters with a note, and a limit of zero cuts nothing.
 */
import { expect, it } from "vitest";
import { getTextResult } from "../contracts.ts";
import { truncateResult } from "./truncate-result.ts";

const truncate = (text: string, options = {}) => {
  const [item] = truncateResult(getTextResult(text), options).content;

  return item?.type === "text" ? item.text : "";
};

it("cuts what is longer than the limit, between two characters", () => {
  const limit = 64 * 1024;
  expect(truncate("x".repeat(limit))).toBe("x".repeat(limit));

  // With one byte before them, one of three places is between two characters, whatever the note's length.
  for (const before of ["", "x", "xx"]) {
    // 66,667 signs of three bytes make 200,001 bytes, or 195.3 KB, which the note gives as 196.
    const cut = truncate(`${before}${"€".repeat(66_667)}`, { truncationHint: "Ask for less." });
    const [, kept, note] = /^(.*?)\n\n(.*)$/.exec(cut) ?? [];

    expect(note).toBe("[OUTPUT TRUNCATED — 196 KB exceeds 64 KB limit. Ask for less.]");
    expect(kept).toMatch(/^x*€+$/);
    // Backing out of a three-byte character gives up two bytes at most.
    expect(Buffer.byteLength(cut)).toBeGreaterThan(limit - 3);
    expect(Buffer.byteLength(cut)).toBeLessThanOrEqual(limit);
  }

  expect(truncate("x".repeat(200_000), { maxOutputBytes: 0 })).toHaveLength(200_000);
});
