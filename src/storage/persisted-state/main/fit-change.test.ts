/*
 * Checks that changes made at the same time in different processes end in a list that has lost and
 * doubled nothing. As in main, each change is fitted to the list as it is by then, and applied
 * before the next is looked at.
 */
import { observable } from "mobx";
import { expect, it } from "vitest";
import { applyChange, type Change } from "../snapshots.ts";
import { fitChange } from "./fit-change.ts";

const splice = (index: number, removed: string[], added: string[] = []): Change => ({
  type: "splice",
  index,
  removed,
  added,
});
const update = (index: number, oldValue: string, newValue: string): Change => ({
  type: "update",
  index,
  oldValue,
  newValue,
});

// Each pair was made at the same time, of the items a, b and c.
it.each([
  ["remove the same item", splice(0, ["a"]), splice(0, ["a"]), "bc"],
  ["remove and change others", splice(0, ["a"]), update(2, "c", "C"), "bC"],
  ["remove what the other changes", splice(1, ["b"]), update(1, "b", "B"), "ac"],
  ["change the same item", update(1, "b", "x"), update(1, "b", "y"), "axc"],
  ["add an item each", splice(3, [], ["d"]), splice(0, [], ["e"]), "eabcd"],
  [
    "do the same to the whole list",
    splice(0, ["a", "b", "c"], ["c", "d"]),
    splice(0, ["a", "b", "c"], ["c", "d"]),
    "cd",
  ],
  [
    "put something else into the whole list",
    splice(0, ["a", "b", "c"], ["a", "b", "c", "x"]),
    splice(0, ["a", "b", "c"], ["a", "b", "c", "y"]),
    "abcyx",
  ],
])("loses and doubles nothing where two %s", (_name, first, second, outcome) => {
  const list = observable.array(["a", "b", "c"], { deep: false });

  // Where the first removes "b", the list is "a", "c" when the update of "b" at index 1 arrives.
  // "b" is neither there nor elsewhere, so the update is dropped and "ac" stays.
  for (const change of [first, second]) {
    applyChange(list, fitChange(list, change));
  }

  expect(list.join("")).toBe(outcome);
});

it("keeps the order in which each of two adds its items", () => {
  const list = observable.array<string>([], { deep: false });
  // `previous` is the item that stood before the new one for its maker. The first addition of each
  // maker has none.
  const add = (index: number, item: string, previous?: string): Change => ({
    ...splice(index, [], [item]),
    previous,
  });
  // After "a" and "x" the list is "xa". "b" came with index 1, but its previous "a" is now at 1,
  // so it goes to 2: "xab". "y" follows "x": "xyab".
  const changes = [
    add(0, "a"),
    add(0, "x"),
    add(1, "b", "a"),
    add(1, "y", "x"),
    add(2, "c", "b"),
    add(2, "z", "y"),
  ];

  for (const change of changes) {
    applyChange(list, fitChange(list, change));
  }

  expect(list.join("")).toBe("xyzabc");
});
