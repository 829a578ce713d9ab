/*
 * Checks which arguments and which `this` reach functions called through the invoke helpers.
 */
import { expect, it, vi } from "vitest";
import { ignoreArgs, invokeField, invokeWith } from "./invoke.ts";

it("functions are called with what is meant for them", () => {
  const toBeInvoked = vi.fn();
  const subject = {
    name: "some-name",
    getName() {
      return this.name;
    },
  };

  // `forEach` passes three arguments, yet the recorded call is empty.
  [1].forEach(ignoreArgs(toBeInvoked));
  [toBeInvoked].forEach(invokeWith("a", "b"));

  expect(toBeInvoked.mock.calls).toEqual([[], ["a", "b"]]);
  expect([subject].map(invokeField("getName"))).toEqual(["some-name"]);
  // Wrapping the same function twice gives the identical wrapper.
  expect(ignoreArgs(toBeInvoked)).toBe(ignoreArgs(toBeInvoked));
});
