/*
 * Puts the plain and the observable hash set through the same tests, as both should behave alike,
 * and then checks when observers of the latter are told. The hash is the name alone, so members
 * that differ only in age count as equal.
 */
import { autorun, observable } from "mobx";
import { beforeEach, describe, expect, it } from "vitest";
import { ObservableHashSet } from "#core/utilities/reactive/observable-hash-set.ts";
import { cloneDeeply } from "#core/utilities/reactive/plain-data.ts";
import { HashSet } from "./hash-set.ts";

type Subject = { readonly name: string; readonly age?: number };

const a = { name: "a" };
const b = { name: "b" };
const c = { name: "c" };

describe.each([
  ["HashSet", HashSet],
  ["ObservableHashSet", ObservableHashSet],
])("%s", (name, Type) => {
  let set: HashSet<Subject> | ObservableHashSet<Subject>;

  beforeEach(() => {
    set = new Type<Subject>([a, b], (subject) => subject.name);
  });

  it("keeps the latest of equal members, in the place of the first", () => {
    const older = { name: "a", age: 1 };

    // Setting a key that a Map already has keeps its place, so the new member stays ahead of b.
    expect(set.add(older).toJSON()).toEqual([older, b]);
    expect(set.size).toBe(2);
    expect(set.delete({ name: "a" })).toBe(true);
    expect(set.delete({ name: "a" })).toBe(false);
    expect([...set]).toEqual([b]);
  });

  it("toggles by the hash", () => {
    const older = { name: "a", age: 1 };

    set.toggle({ name: "a" });
    expect(set.has(a)).toBe(false);
    set.toggle(older);
    // Unlike a member that is replaced, one that was removed and added again goes to the end.
    expect([...set]).toEqual([b, older]);
  });

  // The walk is over a copy of a and b. In a walk over a live Map, c would be reached, deleted and
  // added behind again without end.
  it("can be changed while its values are walked", () => {
    for (const subject of set.values()) {
      set.delete(subject);
      set.add(c);
    }

    expect([...set.entries()]).toEqual([[c, c]]);
  });

  it.each([
    ["a list", [b, c]],
    ["a set", new Set([b, c])],
    ["an observable set", observable.set([b, c], { deep: false })],
    ["a set of its kind", new Type<Subject>([b, c], (subject) => subject.name)],
  ])("takes over the members of %s", (_source, source) => {
    expect([...set.replace(source)]).toEqual([b, c]);
  });

  it("stays as it is when replaced by itself, by nothing or by something else", () => {
    // The members have to be copied before the set is cleared, or replacing it by itself would
    // empty it.
    set.replace(set).replace(undefined);

    expect(() => set.replace(5 as never)).toThrow(`${name}: Cannot initialize set from 5`);
    expect([...set]).toEqual([a, b]);
  });

  it("passes for a set, also once cloned", () => {
    expect(set).toEqual(new Type([b, a], (subject: Subject) => subject.name));
    expect(JSON.stringify(cloneDeeply(set))).toBe('[{"name":"a"},{"name":"b"}]');
    expect(() => (set as Set<Subject>).union(new Set())).toThrow("Method not implemented.");
  });
});

it("ObservableHashSet tells readers once, and only of what changed for them", () => {
  const set = new ObservableHashSet<Subject>([a, b], (subject) => subject.name);
  const names: string[] = [];
  const hasB: boolean[] = [];
  const stops = [
    autorun(() => names.push([...set].map(({ name }) => name).join(""))),
    autorun(() => hasB.push(set.has(b))),
  ];

  // The member b stays in place and c comes after it. Names are told once, not for each step, and
  // the reader that asks only for b is not told at all.
  set.replace([c, b]);
  set.toggle(b);
  stops.forEach((stop) => {
    stop();
  });

  expect(names).toEqual(["ab", "bc", "c"]);
  expect(hasB).toEqual([true, false]);
});
