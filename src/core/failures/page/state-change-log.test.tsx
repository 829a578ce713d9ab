/*
 * Checks the console report of MobX events and the texts that describe single values. Real
 * observables are changed while `spy` collects the events, which are then handed to the report by
 * hand, without a timer. What the report writes gathers in one string, where tables appear as
 * JSON, and that string is emptied before each test.
 */
import { observable, reaction, runInAction, spy } from "mobx";
import { beforeEach, expect, it, vi } from "vitest";
import { describeValue } from "./describe-value.ts";
import { reportStateChanges, type StateEvent } from "./report-state-changes.ts";

let written: string;

beforeEach(() => {
  written = "";
  vi.spyOn(console, "log").mockImplementation((text) => {
    written += `${text}\n`;
  });
  vi.spyOn(console, "table").mockImplementation((rows) => {
    written += `${JSON.stringify(rows)}\n`;
  });
});

it("reports which state changed how often, and how at first", () => {
  const events: StateEvent[] = [];
  const count = observable.box(0, { name: "count" });
  const list = observable.array([1], { name: "list" });
  const stopReaction = reaction(
    () => count.get(),
    () => {},
  );
  // Spying starts after the observables and the reaction exist, so that making them adds no
  // events.
  const stopSpying = spy((event) => events.push(event));

  for (const value of [1, 2, 3, 4, 5]) {
    // Each value gets an action of its own. Within a single action MobX would run the reaction
    // once at the end, and the report would not count 5.
    runInAction(() => count.set(value));
  }

  runInAction(() => list.splice(0, 1, 2));
  stopSpying();
  stopReaction();
  reportStateChanges(events, 5000);

  expect(written).toContain("STATE CHANGES in last 5000ms");
  expect(written).toContain('{"State":"count","Changes":5,"Type":"update"}');
  expect(written).toContain(
    "\n  count (5 changes):\n    1. update\n       Old: 0\n       New: 1\n    2. update",
  );
  // Five updates less the three told in detail leave two.
  expect(written).toContain("\n    ... and 2 more\n");
  // The splice puts 2 in the place of 1 at index 0. Nothing reacts to the list, so the 5 reactions
  // all come from the box.
  expect(written).toContain("    1. splice at 0\n       Added: Array(1): [2]\n");
  expect(written).toContain("⚡ 5 Reactions Triggered");
});

it("is silent when nothing happened", () => {
  reportStateChanges([], 5000);

  expect(written).toBe("");
});

/**
 * A class of its own shows that the description names the constructor, not just `Object`.
 */
class Pod {
  readonly [key: string]: unknown;
}

it.each<[string, unknown]>([
  ["undefined", undefined],
  ["[Function: anonymous]", () => {}],
  ['Array(2): ["a","undefined"]', ["a", undefined]],
  ['Map(1): [["a",1]]', new Map([["a", 1]])],
  ["1970-01-01T00:00:00.000Z", new Date(0)],
  ["/a/g", /a/g],
  ["[Object]: {}", {}],
  [
    '[Pod] {a, b, c...}: {"a":1,"b":"[HTMLBodyElement: BODY]","c":"[HTMLDocument]","d":4}',
    Object.assign(new Pod(), { a: 1, b: document.body, c: document, d: 4 }),
  ],
  [
    "[Object] (stringify failed: no value)",
    {
      // Reading this property throws, which leads to the fallback with the message of the error.
      get broken() {
        throw new Error("no value");
      },
    },
  ],
])("describes a value as %s", (text, value) => {
  expect(describeValue(value)).toBe(text);
});
