/*
 * Runs `writeAll` against a system that takes at most two bytes a call. Five bytes thus need three
 * calls, starting at 0, 2 and 4, and a wrong start would repeat or skip some.
 */
import { expect, it } from "vitest";
import type { FileSystem } from "./contracts.ts";
import { writeAll } from "./write-all.ts";

it("writes every byte once, also where the system takes a few at a time", async () => {
  const taken: number[] = [];
  const write = (
    _descriptor: number,
    bytes: Uint8Array,
    start: number,
    onEnd: (error: null, count: number) => void,
  ) => {
    const part = bytes.subarray(start, start + 2);
    taken.push(...part);
    setImmediate(onEnd, null, part.length);
  };

  await writeAll({ write } as unknown as FileSystem, 1, Uint8Array.of(1, 2, 3, 4, 5));

  expect(taken).toEqual([1, 2, 3, 4, 5]);
});
