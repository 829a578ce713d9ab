/*
 * Checks that a buffer with memory of its own is emptied, while short ones cut from a shared pool
 * keep their bytes.
 */
import { expect, it } from "vitest";
import { releaseBytes } from "./release-bytes.ts";

it("gives back memory, but none in which others have their bytes", () => {
  const own = Buffer.alloc(20_000, "a");
  const [short, neighbour] = [Buffer.from("short"), Buffer.from("neighbour")];

  releaseBytes(own);
  releaseBytes(short);

  expect(own.length).toBe(0);
  expect(String(neighbour)).toBe("neighbour");
});
