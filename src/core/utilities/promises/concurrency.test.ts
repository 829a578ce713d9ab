/*
 * Checks that a limit holds back calls beyond it, frees places on success and failure, and is
 * refused when it is no usable number.
 */
import { describe, expect, it, vi } from "vitest";
import { withConcurrencyLimit } from "./concurrency.ts";

const halve = (value: number) => {
  if (value % 2) {
    throw new RangeError(`${value} is odd`);
  }

  return value / 2;
};

describe("a limit of calls at once", () => {
  const startCalls = (limit: number) => {
    // Holds the resolver of each call that has begun: its length tells how many were let in, and
    // calling an entry ends that call.
    const started: (() => void)[] = [];
    const limited = withConcurrencyLimit(limit);
    const call = () => new Promise<void>((resolve) => started.push(resolve));
    // The function is wrapped anew for each call, yet all eight share one limit.
    const calls = Array.from({ length: 8 }, () => limited(call)());

    return { started, calls };
  };

  it("lets the others wait for their turn", async () => {
    const { started, calls } = startCalls(5);
    await vi.waitFor(() => expect(started).toHaveLength(5));

    started[2]?.();
    await calls[2];
    await vi.waitFor(() => expect(started).toHaveLength(6));
  });

  it("can be infinite", async () => {
    const { started } = startCalls(Number.POSITIVE_INFINITY);

    await vi.waitFor(() => expect(started).toHaveLength(8));
  });

  it("frees the place of a call that fails", async () => {
    // With a single place, one that was not freed would leave the second call waiting for ever.
    const halveOneByOne = withConcurrencyLimit(1)(halve);

    await expect(halveOneByOne(3)).rejects.toThrow("3 is odd");
    expect(await halveOneByOne(4)).toBe(2);
  });

  it.each([0, -1, 1.5, Number.NaN, "5" as never])("refuses %s", (limit) => {
    expect(() => withConcurrencyLimit(limit)).toThrow(TypeError);
  });
});
