/*
 * Translates between the nested object in the store and the descriptors in the `preferences` tree.
 * Loading hands each descriptor its stored value and keeps aside what the tree has no place for.
 * Saving collects the descriptors' values and merges them over what was kept, so unknown settings
 * survive a round trip.
 */
import { isPlainObject, toMerged } from "es-toolkit";
import { observable, runInAction } from "mobx";
import type { Injectable } from "#core/container/alias.ts";
import { make } from "#core/container/injectable.ts";
import { preferences } from "./contracts.ts";
import type { PreferenceDescriptor } from "./get-preference-injectables.ts";

type Stored = Readonly<Record<string, unknown>>;

/** A preference, or a group of them. */
type Node = { readonly descriptor: Injectable<() => PreferenceDescriptor> } | Tree;
type Tree = { readonly [key: string]: Node };

/**
 * The key "descriptor" alone tells the two apart, so no group may have a member of that name.
 */
const isPreference = (node: Node): node is Exclude<Node, Tree> => "descriptor" in node;

/**
 * Null, a list or a bare value counts as an empty group.
 */
const toGroup = (stored: unknown): Stored => (isPlainObject(stored) ? stored : {});

/** Makes an object of what the function gives for each key, without what is missing or empty. */
const mapKeys = (
  keys: readonly string[],
  getValue: (key: string) => unknown,
): Stored | undefined => {
  // Only undefined is dropped; false, 0 and null stay. An empty result is undefined too, so empty
  // groups vanish all the way up.
  const entries = keys
    .map((key) => [key, getValue(key)] as const)
    .filter(([, value]) => value !== undefined);

  return entries.length > 0 ? Object.fromEntries(entries) : undefined;
};

/** What other versions have stored that this one doesn't know. */
const pickUnknown = (tree: Tree, stored: Stored): Stored | undefined =>
  mapKeys(Object.keys(stored), (key) => {
    const node = tree[key];
    const value = stored[key];

    // A known preference must not be kept aside, or its old value would return in the merge once
    // its descriptor gives undefined.
    if (node && isPreference(node)) {
      return undefined;
    }

    // With only `a.b` known, `{ a: { b: 1, x: 2 }, y: 3 }` leaves `{ a: { x: 2 }, y: 3 }`.
    return node && isPlainObject(value) ? pickUnknown(node, value) : value;
  });

/** Reads and writes all preferences as the file holds them. */
export const storedPreferencesInjectable = make("stored-preferences", (di) => {
  const unknown = observable.box<Stored>({}, { deep: false });

  const load = (tree: Tree, stored: Stored) => {
    for (const [key, node] of Object.entries(tree)) {
      if (isPreference(node)) {
        // A missing key is passed on as undefined rather than skipped.
        di.inject(node.descriptor).fromStorage(stored[key]);
      } else {
        load(node, toGroup(stored[key]));
      }
    }
  };

  const save = (tree: Tree): Stored | undefined =>
    mapKeys(Object.keys(tree), (key) => {
      const node = tree[key] as Node;

      return isPreference(node) ? di.inject(node.descriptor).toStorage() : save(node);
    });

  return {
    fromStorage: (stored: unknown) =>
      runInAction(() => {
        // Within one action, reactions see the new preferences and the new leftovers together.
        load(preferences, toGroup(stored));
        unknown.set(pickUnknown(preferences, toGroup(stored)) ?? {});
      }),
    // The second argument wins where both have a value.
    toStorage: () => toMerged(unknown.get(), save(preferences) ?? {}),
  };
});
