/*
 * Checks eviction order and keys with a cache of two entries.
 */
import { expect, it, vi } from "vitest";
import { decorate } from "./decorators.ts";
import { withLruCacheFor } from "./lru-cache.ts";

it("a cache forgets what was used least recently, and never keeps what is empty", () => {
  const length = vi.fn((text: string) => text.length);
  const cached = decorate(
    length,
    withLruCacheFor({ getKey: (text: string) => text.toLowerCase(), maxCacheSize: 2 }),
  );

  // "A" refreshes "a", so "ccc" evicts "bb", which is computed again. The outcome 0 is falsy and
  // never counts as a hit.
  expect(["a", "BB", "A", "ccc", "a", "bb", "", ""].map((text) => cached(text))).toEqual([
    1, 2, 1, 3, 1, 2, 0, 0,
  ]);
  expect(length.mock.calls.flat()).toEqual(["a", "BB", "ccc", "bb", "", ""]);
});
