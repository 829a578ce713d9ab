/*
 * Checks persisted values between main and two windows: how defaults, changes and removals spread,
 * what is refused, and what becomes of files that can't be read. Each test begins with new
 * processes on an empty folder. Those that restart close the processes first and start them again
 * on the same folder, so that values must come from the files. Most changes go through a helper
 * that waits until everything sent has arrived.
 */
import { readdir, readFile, stat, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { autorun, comparer, type IObservableValue, observable, reaction, runInAction } from "mobx";
import { beforeEach, describe, expect, it } from "vitest";
import type { Container } from "#core/container/di.ts";
import { isBoolean } from "#core/utilities/values/guards.ts";
import { fileProblemsInjectionToken } from "#storage/file-problems/contracts.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import {
  getPersistedInjectionToken,
  type PersistableState,
  removeManyPersistedStatesInjectionToken,
} from "../contracts.ts";
import { startInTest } from "./start-in-test.fixture.ts";

/**
 * Deep observables are refused, so all states here but one are made with this.
 */
const shallow = { deep: false };

let userData: string;
let processes: Awaited<ReturnType<typeof startInTest>>;
let main: Container;
let first: Container;
let second: Container;

/**
 * Replaces all containers, so a test that restarts must get its boxes anew; the old ones belong to
 * processes that are closed.
 */
const start = async () => {
  processes = await startInTest({ userData });
  main = processes.main;
  first = (await processes.openWindow()).window;
  second = (await processes.openWindow()).window;
};

const persist = <State extends PersistableState>(
  di: Container,
  state: State,
  key: string | readonly string[] = "some-key",
  ...rest: readonly [((value: unknown) => boolean)?, ((state: State) => void)?]
) => di.inject(getPersistedInjectionToken)(key, state, ...rest);

const getBox = (di: Container, value: unknown, key?: readonly string[]) =>
  persist(di, observable.box(value, shallow), key).promise();

/**
 * Sets the box at once, before the first await, so two calls in a row make changes that cross on
 * their way.
 */
const change = async (box: IObservableValue<unknown>, value: unknown) => {
  runInAction(() => box.set(value));
  await processes.settle();
};

beforeEach(async () => {
  userData = await createTemporaryFolder();
  await start();
});

it("gives everybody the first default, until somebody changes the value", async () => {
  const inFirst = await getBox(first, "of first");
  const inSecond = await getBox(second, "of second");
  const inMain = await getBox(main, "of main");
  const read = () => [inFirst, inSecond, inMain].map((box) => box.get());
  // The first process to ask was waited for, so its default was settled before the others came
  // with theirs.
  expect(read()).toEqual(["of first", "of first", "of first"]);

  await change(inSecond, "changed");
  expect(read()).toEqual(["changed", "changed", "changed"]);
});

it("is read reactively", async () => {
  const persisted = persist(first, observable.box("default", shallow));
  const seen: unknown[] = [];
  autorun(() => seen.push([persisted.isInitialized.get(), persisted.reactive.current()?.get()]));

  // The second window gets "default" here, not its own "of second", and then changes it.
  await change(await getBox(second, "of second"), "changed");

  // There is no [true, undefined]: whoever sees that it is initialized can also read the value.
  expect(seen).toEqual([
    [false, undefined],
    [true, "default"],
    [true, "changed"],
  ]);
});

it("can be read as soon as it has been waited for", async () => {
  const persisted = persist(first, observable.box("default", shallow));
  await persisted.promise();

  expect(persisted.reactive.current()?.get()).toBe("default");
});

it("returns to the default everywhere when it is removed, and can be changed again", async () => {
  const ofA = ["cluster", "a", "name"];
  const ofB = ["cluster", "b", "name"];
  const inMain = await getBox(main, "default", ofA);
  const inFirst = await getBox(first, "default", ofA);
  const other = await getBox(second, "default", ofB);
  const read = () => [inMain, inFirst, other].map((box) => box.get());
  await change(inMain, "A");
  await change(other, "B");

  // Removes everything whose key starts with these parts, so the name of "a" goes and that of "b"
  // stays.
  first.inject(removeManyPersistedStatesInjectionToken, ["cluster", "a"])();
  await processes.settle();
  expect(read()).toEqual(["default", "default", "B"]);

  await change(inFirst, "again");
  persist(second, observable.box("", shallow), ofB).remove();
  await processes.settle();
  expect(read()).toEqual(["again", "again", "default"]);

  await processes.close();
  await start();
  // The change made after the removal was kept, while "b" has no stored value left and takes the
  // default it is given now.
  expect((await getBox(main, "new default", ofA)).get()).toBe("again");
  expect((await getBox(main, "new default", ofB)).get()).toBe("new default");
});

it("is removed also for who is just about to get it", async () => {
  await change(await getBox(main, "default"), "old");

  // Deliberately not awaited: the removal has to come between asking for the value and getting it.
  const late = getBox(main, "default");
  persist(main, observable.box("", shallow)).remove();

  expect((await late).get()).toBe("default");
});

it("sends what reacts to a change that has arrived", async () => {
  const inFirst = await getBox(first, 0);
  const inSecond = await getBox(second, 0);
  const double = await getBox(second, 0, ["double"]);
  // The effect may set the box directly, since MobX runs the effect of a reaction as an action.
  reaction(
    () => inSecond.get(),
    (value) => double.set(Number(value) * 2),
  );

  await change(inFirst, 4);

  // Asking main shows that 8 has left the window, and was not mistaken for part of the change that
  // had just arrived.
  expect((await getBox(main, 0, ["double"])).get()).toBe(8);
});

it("never lets a value jump back that the user has just changed", async () => {
  const inFirst = await getBox(first, "");
  const inSecond = await getBox(second, "");
  const seen: unknown[] = [];
  autorun(() => seen.push(inSecond.get()));

  // Both boxes are set before anything is delivered. "of first" then reaches a window that has
  // already changed the value itself, and must not show there even for a moment.
  await Promise.all([change(inFirst, "of first"), change(inSecond, "of second")]);

  expect(inFirst.get()).toBe("of second");
  expect(seen).toEqual(["", "of second"]);
});

it("does not take an equal value for a change, which would undo a later one", async () => {
  const inFirst = await getBox(first, { width: 0 });
  const inSecond = await getBox(second, { width: 0 });
  reaction(
    () => inSecond.get(),
    (value) => {
      // As 1 arrives, the first window moves on to 2, and then the second one sets a copy that
      // still says 1. If that copy were sent as a change, it would come after the 2 and undo it.
      runInAction(() => inFirst.set({ width: 2 }));
      inSecond.set({ ...(value as object) });
    },
    { equals: comparer.structural },
  );

  await change(inFirst, { width: 1 });

  expect(inFirst.get()).toEqual({ width: 2 });
});

it("no longer follows once it is let go", async () => {
  const inFirst = await getBox(first, "");
  const followed = persist(second, observable.box<unknown>("", shallow));
  const inSecond = await followed.promise();
  followed.letGo();

  // Letting go cuts both directions: nothing comes in here, and nothing goes out below.
  await change(inFirst, "changed");
  expect(inSecond.get()).toBe("");
  await change(inSecond, "alone");
  expect(inFirst.get()).toBe("changed");
});

it("refuses states that it could not follow", async () => {
  expect(() => persist(main, observable.map({}), ["a", "b"])).toThrow(
    'Cannot get persisted for ["a", "b"] due to observable being deep.',
  );
  expect(() => persist(main, new Map())).toThrow();

  const box = await getBox(main, "default");
  const set = observable.set<string>([], shallow);
  // This can only be found out once the held value is there, so the promise rejects, whereas the
  // two cases above throw at once.
  await expect(persist(first, set).promise()).rejects.toThrow(
    'Tried to fill an "observable-set" with the value of an "observable-box"',
  );
  // The refused set must not be connected either, or its item would end up in a value that is a
  // box.
  runInAction(() => set.add("item"));
  await processes.settle();
  expect(box.get()).toBe("default");
});

it("gives the default for what was kept in another form", async () => {
  await change(await getBox(main, "default"), "old");
  await processes.close();
  await start();
  const isNumber = (value: unknown) => typeof value === "number";
  const key = ["a", "b"];
  const map = await persist(main, observable.map<string, unknown>({}, shallow), key).promise();
  runInAction(() => map.replace({ one: 1, two: "two" }));
  await processes.settle();

  // The check applies to each entry, so "two" is dropped and the rest of the map survives.
  const numbers = persist(first, observable.map<string, unknown>({}, shallow), key, isNumber);
  expect([...(await numbers.promise())]).toEqual([["one", 1]]);
  // The file holds a box with "old", which doesn't fit a set, so the set stays as it was given.
  expect([...(await persist(first, observable.set([], shallow)).promise())]).toEqual([]);
});

it("is kept where only the user can read it", async () => {
  // The mask leaves just the permission bits; 0o700 grants everything to the owner and nothing to
  // others.
  expect((await stat(join(userData, "persisted-state"))).mode & 0o777).toBe(0o700);
});

describe("a file that can't be read", () => {
  const folder = () => join(userData, "persisted-state");
  const readFolder = async () => (await readdir(folder())).toSorted();
  // Closing before writing matters: it gets the value into its file, and leaves nobody running who
  // could write over the broken text. The processes stay closed, so the caller has to start them.
  const breakValue = async (broken: string) => {
    await change(await getBox(main, "default"), "old");
    await processes.close();
    const [name = ""] = await readFolder();
    await writeFile(join(folder(), name), broken);

    return name;
  };

  // Empty, without any fields, cut off midway, of an unknown type, and without a `value`.
  it.each([
    "",
    "{}",
    '{"storageKey":["some-key"],"ty',
    '{"storageKey":["some-key"],"type":"observable-bow","value":"old"}',
    '{"storageKey":["some-key"],"type":"observable-map","valte":[]}',
  ])("is set aside, and the user told, once somebody asks for its value: %j", async (broken) => {
    const name = await breakValue(broken);
    await start();
    // Starting alone must not touch the file; it is set aside only when its value is asked for.
    expect(await readFolder()).toEqual([name]);

    const box = await getBox(first, "default");
    await processes.settle();
    const [aside = "", ...others] = await readFolder();
    expect(box.get()).toBe("default");
    expect(processes.logged).toEqual([expect.stringContaining(name)]);
    expect([...main.inject(fileProblemsInjectionToken).values()]).toEqual([
      expect.stringContaining('begins anew: "some-key".'),
    ]);
    // The file set aside is the only one, so the default was not written in its place.
    expect([aside, others]).toEqual([expect.stringMatching(/~\d+$/), []]);
    expect(await readFile(join(folder(), aside), "utf8")).toBe(broken);

    await change(box, "new");
    await processes.close();
    await start();
    // The new value is read without another warning, so the file that was set aside no longer gets
    // in the way.
    expect((await getBox(first, "default")).get()).toBe("new");
    expect(processes.logged).toEqual([]);
  });

  it.each([
    "",
    // As another version may have kept it
    '{"storageKey":["some-key"],"type":"observable-map","value":[]}',
  ])("leaves in its place, for good, what is safe: %j", async (broken) => {
    await breakValue(broken);
    const get = async (di: Container) => {
      // The default is true, so a result of false can only come from the last function, which
      // steps in when the stored value can't be used.
      const switched = persist(di, observable.box(true, shallow), "some-key", isBoolean, (isOn) =>
        runInAction(() => isOn.set(false)),
      );

      return (await switched.promise()).get();
    };

    await start();
    // The windows and main agree, whichever of them asked first.
    expect([await get(first), await get(second), await get(main)]).toEqual([false, false, false]);
    await processes.close();
    const aside = (await readFolder()).find((name) => name.includes("~")) ?? "";
    expect(await readFile(join(folder(), aside), "utf8")).toBe(broken);
    await start();
    // After a restart it must still be false, though the broken file has been set aside and the
    // default is true.
    expect(await get(main)).toBe(false);
  });
});
