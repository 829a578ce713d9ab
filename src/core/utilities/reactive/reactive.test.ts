/*
 * Tests the small MobX helpers: reading and combining reactive values, sets, crates and plain
 * copies. Most tests record what an `autorun` sees and compare the whole list of readings, which
 * shows the values and also how often readers were told.
 */
import { autorun, computed, observable, runInAction } from "mobx";
import { describe, expect, it, vi } from "vitest";
import { observableCrate } from "./observable-crate.ts";
import { createObservableSet, replaceObservableSet, toggle } from "./observable-set.ts";
import { cloneDeeply, toJS } from "./plain-data.ts";
import {
  asNonReactive,
  asReactive,
  computedAnd,
  computedOr,
  isComputed,
  maybeGet,
} from "./reactive.ts";

/** What a reader sees, from now on. */
const readingsOf = <Value>(read: () => Value) => {
  const readings: Value[] = [];
  // Runs at once for the first reading, then again after each outermost action that changed
  // something `read` has used.
  autorun(() => readings.push(read()));

  return readings;
};

describe("reactive values", () => {
  it("are told apart from others, which are read as they are", () => {
    const box = observable.box(1);
    const double = computed(() => box.get() * 2);

    // A box is reactive but not computed, hence the `false` for it; `maybeGet` reads both kinds.
    expect([box, double, 1, null].map(isComputed)).toEqual([false, true, false, false]);
    expect([box, double, 1, null].map(maybeGet)).toEqual([1, 2, 1, null]);
  });

  it("computedOr and computedAnd combine conditions", () => {
    const boxes = [observable.box(false), observable.box(false)] as const;
    const readings = readingsOf(() => [computedOr(...boxes).get(), computedAnd(...boxes).get()]);

    // The second box goes first, so that "or" turns true while "and" is still false.
    runInAction(() => boxes[1].set(true));
    runInAction(() => boxes[0].set(true));

    expect(readings).toEqual([
      [false, false],
      [true, false],
      [true, true],
    ]);
  });

  it("asReactive shows a promise's value once it is there", async () => {
    const promise = Promise.resolve("value");
    const readings = readingsOf(() => asReactive(promise).get());
    // `asReactive` attached its own handler earlier, so the box is filled before this wait ends.
    await promise;

    expect(readings).toEqual([undefined, "value"]);
    // The computed value is kept per promise. A new one for each call would start at `undefined`
    // again whenever a reader runs.
    expect(asReactive(promise)).toBe(asReactive(promise));
  });

  it("asNonReactive does not let its reader follow", () => {
    const box = observable.box(1);
    const readings = readingsOf(() => asNonReactive(box));
    runInAction(() => box.set(2));

    expect(readings).toEqual([1]);
  });
});

describe("observable sets", () => {
  it("change in one go, and keep what stays in place", () => {
    const member = { name: "a" };
    const set = createObservableSet<unknown>([1, member, 2]);
    const readings = readingsOf(() => [...set]);

    // Only 1 is deleted and only 3 is added, at the end. The order of the new list, 3 before 2,
    // does not move members that stay.
    replaceObservableSet(set, [3, 2, member]);
    toggle(set, 2);
    // Adding 2 again puts it last, as it lost its place when it was removed.
    toggle(set, 2);

    expect(readings).toEqual([
      [1, member, 2],
      [member, 2, 3],
      [member, 3],
      [member, 3, 2],
    ]);
    // `toEqual` would not notice a member that was wrapped in an observable copy.
    expect(readings[0]?.[1]).toBe(member);
  });
});

describe("an observable crate", () => {
  it("handles a transition together with the change", () => {
    const opened = observable.box(0);
    // Changes a second observable from within the transition, to show whether readers see both
    // changes at once.
    const ringBell = vi.fn(() => opened.set(opened.get() + 1));
    const door = observableCrate<"open" | "closed">("closed", [
      { from: "closed", to: "open", onTransition: () => expect.unreachable("was replaced") },
      { from: "closed", to: "open", onTransition: ringBell },
    ]);
    const readings = readingsOf(() => `${door.get()} ${opened.get()}`);

    door.set("open");
    // From "open" to "open" matches no transition and changes nothing, so there is neither a bell
    // nor a reading.
    door.set("open");
    door.set("closed");

    expect(ringBell).toHaveBeenCalledOnce();
    // No "open 0" comes between: the value and the bell change in one action. The later of the two
    // equal transitions wins.
    expect(readings).toEqual(["closed 0", "open 1", "closed 1"]);
  });
});

describe("plain data", () => {
  class Pod {
    labels = ["a"];
  }

  it.each([
    ["plain", { list: [1], map: new Map([["a", { b: 1 }]]) }],
    ["observable", observable({ list: [1], map: new Map([["a", { b: 1 }]]) })],
  ])("toJS copies what is %s", (_name, value) => {
    const copy = toJS(value);
    // Changes the original after the copy was made, so a shared list would show up in the copy.
    value.list.push(2);

    expect(copy).toEqual({ list: [1], map: new Map([["a", { b: 1 }]]) });
    expect(copy.map).toBeInstanceOf(Map);
  });

  it("toJS leaves instances of classes alone, cloneDeeply copies them, too", () => {
    const pod = new Pod();
    // The same pod is reachable both directly and through an observable list, which `cloneDeeply`
    // has to unwrap before it can copy what is inside.
    const value = { pod, seen: observable([pod]) };
    const clone = cloneDeeply(value);
    pod.labels.push("b");

    expect(toJS(value).pod).toBe(pod);
    expect(clone.pod).toBeInstanceOf(Pod);
    expect([clone.pod.labels, clone.seen[0]?.labels]).toEqual([["a"], ["a"]]);
  });
});
