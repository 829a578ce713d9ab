/*
 * Checks how flat lists become composites and how finished composites are searched, traversed and
 * mapped. Lists are written as short strings that a helper turns into items, and factories built
 * from the shared options turn those into trees. The second group rebuilds one small tree before
 * each test. Expected failures are compared as whole results, message included.
 */
import { beforeEach, describe, expect, it } from "vitest";
import { result } from "#core/utilities/results/result.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import {
  type Composite,
  compositeHasDescendant,
  findComposite,
  findCompositeBy,
  forEachComposite,
  getCompositePaths,
  mapComposite,
  traverseComposite,
} from "./composite.ts";
import { createCompositeFactory } from "./composite-factory.ts";

type Item = { readonly id: string; readonly parentId?: string };

const options = {
  getId: (item: Item) => item.id,
  getParentId: (item: Item) => item.parentId,
};
const toComposite = createCompositeFactory(options);

/** "a<root" is an item with the id "a" and the parent id "root". */
const items = (text: string): Item[] =>
  text
    .split(" ")
    .filter(Boolean)
    .map((item) => {
      // Without "<" the split gives a single part, so parentId is undefined and the item becomes a
      // root.
      const [id = "", parentId] = item.split("<");

      return parentId === undefined ? { id } : { id, parentId };
    });

/**
 * toEqual compares errors by their message, so a new Error can match the one inside a result.
 */
const failure = (message: string) => ({ isOk: false, error: new Error(message) });

describe("creating composites", () => {
  it("nests items below their parents, wherever they stand in the list", () => {
    const composite = unwrapResult(toComposite(items("b<a a<root root")));

    // The root node does carry a parentId of undefined, but toEqual treats such a key as absent.
    expect(composite).toEqual({
      id: "root",
      value: { id: "root" },
      children: [
        {
          id: "a",
          parentId: "root",
          value: { id: "a", parentId: "root" },
          children: [{ id: "b", parentId: "a", value: { id: "b", parentId: "a" }, children: [] }],
        },
      ],
    });
  });

  // Each text gets past the checks that come before the one it is meant to fail. The empty text
  // yields no items, and in "a<b b<a" both parents exist, so only the search for a root fails.
  it.each([
    ["", "Tried to create a composite, but no items were present"],
    ["root a<a b<b", 'Tried to create a composite, but found items with self as parent: "a", "b"'],
    ["a b a a b c", 'Tried to create a composite but encountered non-unique ids: "a, b"'],
    [
      "root a<x b<x c<y",
      'Tried to create a composite but encountered missing parent ids: "x", "y".\nAvailable parent ids are: "root", "a", "b", "c"',
    ],
    ["a b", 'Tried to create a composite, but multiple roots where encountered: "a", "b"'],
    ["a<b b<a", "Tried to create a composite, but no roots where found"],
  ])("refuses %j", (text, message) => {
    expect(toComposite(items(text))).toEqual(failure(message));
  });

  it("refuses ids of other types", () => {
    expect(toComposite([{ id: 1 }, { id: "a" }] as never)).toEqual(
      failure("Tried to create a composite but encountered 1 non string or symbol ids"),
    );
  });

  it("leaves out what is below a missing parent, if told to go on", () => {
    const toKnown = createCompositeFactory({
      ...options,
      // With x accepted as missing, b is grouped under an id that no node has, and c can be
      // reached only through b, so neither is built.
      handleMissingParentIds: () => result.ok(),
    });
    const composite = unwrapResult(toKnown(items("root a<root b<x c<b")));

    expect(getCompositePaths(composite)).toEqual([["root"], ["root", "a"]]);
  });

  it("orders roots and children", () => {
    const toForest = createCompositeFactory({
      ...options,
      multipleRoots: true,
      // Applied to the roots as well as to children: [a, b] becomes [b, a], and below a, [a1, a2]
      // becomes [a2, a1].
      transformChildren: (children) => children.toReversed(),
    });

    expect(toForest([])).toEqual(result.ok([]));
    expect(unwrapResult(toForest(items("a b a1<a a2<a"))).flatMap(getCompositePaths)).toEqual([
      ["b"],
      ["a"],
      ["a", "a2"],
      ["a", "a1"],
    ]);
  });
});

describe("a composite", () => {
  let root: Composite<Item>;

  beforeEach(() => {
    root = unwrapResult(toComposite(items("root a<root b<a c<root")));
  });

  it("is walked from the top, each node before its children", () => {
    const ids: unknown[] = [];
    forEachComposite(root, ({ id }) => ids.push(id));

    expect(ids).toEqual(["root", "a", "b", "c"]);
    // Both b and c match, so this also shows that the first in walking order wins.
    expect(findCompositeBy(root, ({ id }) => id > "a" && id < "d")?.id).toBe("b");
    expect(findCompositeBy(root, ({ id }) => id === "x")).toBeUndefined();
    expect(root.children.map(compositeHasDescendant(({ id }) => id === "b"))).toEqual([
      true,
      false,
    ]);
  });

  it("finds what is at a path", () => {
    expect(findComposite("root")(root)).toEqual(result.ok(root));
    expect(findComposite("root", "a", "b")(root)).toMatchObject({ value: { id: "b" } });
  });

  // The message splits the path where the search stops: root and a are found but z is not, so z
  // and y are named as the rest.
  it.each([
    [
      ["root", "a", "z", "y"],
      'Node "root -> a" does not have the descendant composite "z -> y", it does have the following children: "b"',
    ],
    [
      ["a"],
      'Node "root" does not have the descendant composite "a", it does have the following children: "a", "c"',
    ],
  ])("tells where the path %j ends", (path, message) => {
    expect(findComposite(...path)(root)).toEqual(failure(message));
  });

  it("is traversed as far as the path leads", () => {
    const ids: string[] = [];
    const traverse = (...path: string[]) => traverseComposite(root, path, ({ id }) => ids.push(id));

    expect(traverse("root", "a")).toEqual(result.ok());
    expect(traverse("root", "x", "b")).toEqual(
      failure('Failed to traverse composite, cannot find composite through path of "root -> x"'),
    );
    // The last "root" comes from the failed call: values above the gap are handed over before x
    // turns out to be missing.
    expect(ids).toEqual(["root", "a", "root"]);
  });

  it("loses what is mapped to nothing, with everything below", () => {
    // The mapper never sees b, because its parent a is dropped first.
    const mapped = mapComposite(root, ({ id }) => (id === "a" ? undefined : id.toUpperCase()));

    expect(mapped).toMatchObject({ value: "ROOT", children: [{ value: "C", children: [] }] });
  });
});
