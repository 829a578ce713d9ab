import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { debouncePromiseFor } from "#core/utilities/promises/debounce.ts";
import { deferAwait } from "#core/utilities/promises/defer-await.ts";
import { ignoreArgs, invokeField, invokeWith } from "./invoke.ts";

beforeEach(() => {
  vi.useFakeTimers();
});

afterEach(() => {
  vi.useRealTimers();
});

it("a debounced function runs once, and answers all who asked", async () => {
  const debounce = debouncePromiseFor((callback, milliseconds) => {
    const timer = setTimeout(callback, milliseconds);

    return () => clearTimeout(timer);
  });
  const search = vi.fn((text: string) => {
    if (text === "bad") {
      throw new Error("some failure");
    }

    return text.toUpperCase();
  });
  const debounced = debounce(search, 100);

  const first = debounced("a");
  vi.advanceTimersByTime(50);
  const second = debounced("ab");
  vi.advanceTimersByTime(99);
  expect(search).not.toHaveBeenCalled();

  vi.advanceTimersByTime(1);
  expect(await Promise.all([first, second])).toEqual(["AB", "AB"]);
  expect(search.mock.calls).toEqual([["ab"]]);

  const failing = expect(debounced("bad")).rejects.toThrow("some failure");
  vi.advanceTimersByTime(100);
  await failing;
});

it("a function to come is called once it is there, and stays the same", async () => {
  const promised = Promise.resolve((value: number) => value * 2);

  expect(await deferAwait(promised)(3)).toBe(6);
  expect(deferAwait(promised)).toBe(deferAwait(promised));
});

it("functions are called with what is meant for them", () => {
  const toBeInvoked = vi.fn();
  const subject = {
    name: "some-name",
    getName() {
      return this.name;
    },
  };

  [1].forEach(ignoreArgs(toBeInvoked));
  [toBeInvoked].forEach(invokeWith("a", "b"));

  expect(toBeInvoked.mock.calls).toEqual([[], ["a", "b"]]);
  expect([subject].map(invokeField("getName"))).toEqual(["some-name"]);
  expect(ignoreArgs(toBeInvoked)).toBe(ignoreArgs(toBeInvoked));
});
