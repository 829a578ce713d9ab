/*
 * Checks that a disposer releases all it holds, in order and once, whatever fails on the way.
 * Failures are thrown only after the rest has been released, and releasing becomes a promise as
 * soon as one of the parts returns one.
 */
import { setImmediate } from "node:timers/promises";
import { expect, it, vi } from "vitest";
import { disposer } from "./disposer.ts";

it("releases everything once, and can be filled again", () => {
  const released = vi.fn();
  const nested = disposer(() => released("nested"));
  const release = disposer(undefined, nested, { dispose: () => released("disposable") });

  release.push(null, () => released("pushed"));
  release();
  release();
  expect(released.mock.calls.flat()).toEqual(["nested", "disposable", "pushed"]);

  release.push(() => released("pushed again"));
  release();
  expect(released).toHaveBeenCalledTimes(4);
});

it("releases the rest when some of it fails, and then throws", () => {
  const released = vi.fn();
  const failures = [new Error("first"), new Error("second")];
  const fail = (index: number) => () => {
    throw failures[index];
  };

  expect(disposer(fail(0), released)).toThrow(failures[0]);
  // A single failure is thrown as it is; two or more are gathered in an `AggregateError`.
  expect(disposer(fail(0), released, fail(1))).toThrow(
    new AggregateError(failures, "first, second"),
  );
  expect(released).toHaveBeenCalledTimes(2);
});

it("tells when what takes its time is done, whatever else has failed", async () => {
  const events: string[] = [];
  const write = async () => {
    await setImmediate();
    events.push("written");
  };
  const fail = () => {
    throw new Error("first");
  };
  const failLater = async () => fail();

  await disposer(write)();
  events.push("released");

  // `fail` throws at once and `failLater` rejects, yet both arrive in the one rejection, and
  // `write` still finishes first.
  await expect(disposer(fail, failLater, write)()).rejects.toThrow("first, first");
  expect(events).toEqual(["written", "released", "written"]);
});
