/*
 * Checks how a change from one state to another is carried over to a state that others have
 * changed meanwhile. The rows cover plain fields, groups that are missing on one side, lists of
 * records, and lists that are replaced as a whole.
 */
import { expect, it } from "vitest";
import { applyChanges } from "./apply-changes.ts";

const a = { id: "a", size: 1 };
const b = { id: "b", size: 1 };
const c = { id: "c", size: 1 };

// In the first row a goes from 1 to 2, so it becomes 2. The change leaves b and c alone, so b
// keeps the 3 of others and c stays removed, while their d is kept. Where two records share an id,
// the list is taken from `to` as a whole, and c is lost.
it.each([
  {
    what: "fields that others have changed, added and removed",
    from: { a: 1, b: 1, c: 1 },
    to: { a: 2, b: 1, c: 1 },
    current: { a: 1, b: 3, d: 4 },
    expected: { a: 2, b: 3, d: 4 },
  },
  {
    what: "what others have put into a group that was missing",
    from: {},
    to: { editor: { tabSize: 4 } },
    current: { editor: { fontSize: 14 } },
    expected: { editor: { tabSize: 4, fontSize: 14 } },
  },
  {
    what: "what others have put into a group that is left out now",
    from: { editor: { tabSize: 4 } },
    to: {},
    current: { editor: { tabSize: 4, fontSize: 14 } },
    expected: { editor: { fontSize: 14 } },
  },
  {
    what: "a changed object as a whole where others have removed it",
    from: { theme: { follows: false, id: "dark" } },
    to: { theme: { follows: false, id: "light" } },
    current: {},
    expected: { theme: { follows: false, id: "light" } },
  },
  {
    what: "records that others have changed, added and removed",
    from: [a, b, c],
    to: [{ ...a, size: 2 }, b, c, { id: "d" }],
    current: [a, { ...b, size: 3 }, { id: "e" }],
    expected: [{ ...a, size: 2 }, { ...b, size: 3 }, { id: "e" }, { id: "d" }],
  },
  {
    what: "a new order of records, with what others have added",
    from: [a, b],
    to: [b, a],
    current: [a, b, c],
    expected: [b, a, c],
  },
  {
    what: "records without ids",
    from: [{ path: "/a" }],
    to: [{ path: "/b" }],
    current: [{ path: "/a" }, { path: "/c" }],
    expected: [{ path: "/c" }, { path: "/b" }],
  },
  {
    what: "records that can't be told apart as one value",
    from: [a, a],
    to: [a, a, b],
    current: [a, a, c],
    expected: [a, a, b],
  },
  {
    what: "any other list as one value",
    from: { args: ["-a"] },
    to: { args: ["-a", "-b"] },
    current: { args: ["-a", "-c"] },
    expected: { args: ["-a", "-b"] },
  },
])("keeps $what", ({ current, from, to, expected }) => {
  // The state of others goes first, though the rows list it third.
  expect(applyChanges(current, from, to)).toEqual(expected);
});
