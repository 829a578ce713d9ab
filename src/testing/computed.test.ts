/*
 * Runs both helpers on one chain that leads from an observable array to a followed text.
 */
import { computed, observable, runInAction } from "mobx";
import { expect, it } from "vitest";
import { followComputed, getCountedComputed } from "./computed.ts";

it("tells what a computed value was, and how often it was computed", () => {
  const pods = observable.array(["a"]);
  const count = getCountedComputed(() => pods.length);
  const seen = followComputed(computed(() => (count.get() > 1 ? "many" : "few")));

  runInAction(() => pods.push("b"));
  runInAction(() => pods.push("c"));

  // Lengths 1, 2 and 3 are each computed, but the second "many" is no change and isn't listed.
  expect(seen).toEqual(["few", "many"]);
  expect(count.getCount()).toBe(3);
});
