/*
 * Makes random changes to one box, map, set and list from main and two windows at once, and checks
 * after each round that all of them hold equal values. Beside the changes runs a record of what no
 * other process can have overwritten, which must still be there in the end. One seeded generator
 * drives both the changes and the order of delivery. Last, main starts anew on the same folder and
 * must read the same values.
 */
import { setImmediate } from "node:timers/promises";
import { observable, runInAction } from "mobx";
import { expect, it } from "vitest";
import type { Container } from "#core/container/di.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { createRandom } from "#testing/random.ts";
import { getPersistedInjectionToken } from "../contracts.ts";
import { getSnapshot } from "../snapshots.ts";
import { startInTest } from "./start-in-test.fixture.ts";

const bind = async (di: Container) => {
  const getPersisted = di.inject(getPersistedInjectionToken);
  const shallow = { deep: false };
  const [box, map, set, list] = await Promise.all([
    getPersisted("box", observable.box("", shallow)).promise(),
    getPersisted("map", observable.map([["a", ""]], shallow)).promise(),
    getPersisted("set", observable.set(["a"], shallow)).promise(),
    getPersisted("list", observable.array(["a"], shallow)).promise(),
  ]);

  return { box, map, set, list };
};

type States = Awaited<ReturnType<typeof bind>>;

const read = (states: States) => Object.values(states).map((state) => getSnapshot(state).value);

/**
 * The key may belong to a map, set or list, yet a fresh box will do, since nothing here waits for
 * it or reads it.
 */
const remove = (di: Container, key: string) =>
  di
    .inject(getPersistedInjectionToken)(key, observable.box("", { deep: false }))
    .remove();

/** What must be there in the end: each is changed by one process only, or was last removed by one. */
const createKept = () => ({
  map: new Map<string, string>(),
  set: new Set<string>(),
  list: new Set<string>(),
});

const getChanges = (
  { box, map, set, list }: States,
  kept: ReturnType<typeof createKept>,
  value: string,
  random: () => number,
): readonly (() => unknown)[] => {
  const shared = random() < 0.5 ? "a" : "b";
  // The first character of a value is the index of its process, so "2-7-11" gives "2-true" or
  // "2-false", names that no other process writes.
  const own = `${value[0]}-${random() < 0.5}`;
  // An empty list gives 0; splicing there yields undefined, which deletes nothing from the record.
  const place = Math.floor(random() * list.length);

  // Only the one that is picked runs, and at once, so `place` still fits the list. The record
  // changes after `&&`, thus only if the state took the change.
  return [
    () => box.set(value),
    () => map.set(shared, value),
    () => map.delete(shared),
    () => map.set(own, value) && kept.map.set(own, value),
    () => map.delete(own) && kept.map.delete(own),
    () => set.add(shared),
    () => set.delete(shared),
    () => set.add(value) && kept.set.add(value),
    () => list.push(value) && kept.list.add(value),
    () => list.unshift(value) && kept.list.add(value),
    () => kept.list.delete(list.splice(place, 1)[0] as string),
    () => kept.list.delete(list.splice(place, 1, value)[0] as string),
    () => {
      if (list.length > 0) {
        kept.list.delete(list[place] as string);
        list[place] = value;
      }
    },
  ];
};

// Removing a whole value also drops what the record holds, so those seeds check only that
// everybody agrees.
it.each([
  ...[1, 2, 3, 4, 5, 6].map((seed) => ({ seed, isRemoving: false })),
  ...[7, 8, 9].map((seed) => ({ seed, isRemoving: true })),
])(
  "is equal everywhere, and has all that nobody overwrote: $seed",
  async ({ seed, isRemoving }) => {
    const userData = await createTemporaryFolder();
    const random = createRandom(seed);
    const pick = <Item>(items: readonly Item[]) =>
      items[Math.floor(random() * items.length)] as Item;

    const { main, openWindow, settle, close } = await startInTest({ userData, random });
    const processes = [main, (await openWindow()).window, (await openWindow()).window];
    const all = await Promise.all(processes.map(bind));
    const kept = createKept();

    for (let round = 0; round < 50; round += 1) {
      // One that comes while the others are at it.
      const newcomer = bind(pick(processes));

      for (let count = 0; count < 12; count += 1) {
        const index = Math.floor(random() * all.length);
        // No value occurs twice, so an item in the list or set can be traced to the one change
        // that made it.
        const value = `${index}-${round}-${count}`;
        runInAction(pick(getChanges(all[index] as States, kept, value, random)));

        if (isRemoving && random() < 0.1) {
          remove(pick(processes), pick(["box", "map", "set", "list"]));
        }

        // Six times in ten there is no pause, so several changes get under way before any of them
        // has arrived elsewhere.
        while (random() < 0.4) {
          await setImmediate();
        }
      }

      await settle();
      // Comparing makes sense only after settling, as until then processes may rightly differ. The
      // newcomer must agree too, though it bound itself amid the changes.
      const [first, ...others] = [...all, await newcomer].map(read);
      expect(others).toEqual(others.map(() => first));
    }

    const [{ map, set, list }] = all as [States];

    if (!isRemoving) {
      // Names longer than one character are the own ones, so they must match exactly. Set and list
      // also hold shared or initial items, hence the looser check below.
      expect(new Map([...map].filter(([name]) => name.length > 1))).toEqual(kept.map);
      expect([...set]).toEqual(expect.arrayContaining([...kept.set]));
      expect([...list]).toEqual(expect.arrayContaining([...kept.list]));
    }

    const last = read(all[0] as States);
    await close();
    const next = await startInTest({ userData });
    expect(read(await bind(next.main))).toEqual(last);
  },
);
