/*
 * Checks that a reaction's error reaches the caller, that a run without one fails too, and that
 * reactions work normally afterwards.
 */
import { autorun, observable, runInAction } from "mobx";
import { expect, it } from "vitest";
import { runWithThrownMobxReactions } from "./thrown-reactions.ts";

it("throws what a reaction throws, and nothing else is disturbed", () => {
  const count = observable.box(0);
  const seen: number[] = [];
  const set = (value: number) => runInAction(() => count.set(value));
  autorun(() => {
    if (count.get() < 0) {
      throw new Error("negative");
    }
  });

  expect(() => runWithThrownMobxReactions(() => set(-1))).toThrow("negative");
  expect(() => runWithThrownMobxReactions(() => set(1))).toThrow("none did");

  // Runs at once and sees the 1 left by the call above, then the 2.
  autorun(() => seen.push(count.get()));
  set(2);
  expect(seen).toEqual([1, 2]);
});
