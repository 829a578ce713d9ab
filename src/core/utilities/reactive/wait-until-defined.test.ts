/*
 * Tests waiting for a value that is not missing, by promise and by callback. The tests change a
 * box in actions and then look at its observers, since a wait that has ended in a value, an error
 * or an abort must leave none behind.
 */
import { computed, getObserverTree, observable, runInAction } from "mobx";
import { describe, expect, it } from "vitest";
import { result } from "#core/utilities/results/result.ts";
import { onceDefined, waitUntilDefined } from "./wait-until-defined.ts";

const createBox = () => observable.box<number | null | undefined>(undefined);
/**
 * MobX leaves `observers` out when there are none, hence the empty list.
 */
const observersOf = (box: object) => getObserverTree(box).observers ?? [];

describe("waitUntilDefined", () => {
  it("waits for the first value, and no longer", async () => {
    const box = createBox();
    const waiting = waitUntilDefined(computed(() => box.get()));
    runInAction(() => box.set(null));
    // `null` still counts as missing, but 0 is a value although it is falsy.
    runInAction(() => box.set(0));

    expect(await waiting).toBe(0);
    expect(observersOf(box)).toEqual([]);
    // Passing options at all, even empty ones, turns the answer into a Result.
    expect(await waitUntilDefined(() => box.get(), {})).toEqual(result.ok(0));
  });

  it("rejects when reading throws", async () => {
    const box = createBox();
    // Gives `undefined` until the box holds `null`, so the wait can end only by the error.
    const waiting = waitUntilDefined(() => {
      if (box.get() === null) {
        throw new Error("gone");
      }
    });
    runInAction(() => box.set(null));

    await expect(waiting).rejects.toThrow("gone");
    expect(observersOf(box)).toEqual([]);
  });

  it.each(["before", "after"])(
    "gives an error for a signal that aborts %s the start",
    async (when) => {
      const box = createBox();
      const controller = new AbortController();

      if (when === "before") {
        controller.abort();
      }

      const waiting = waitUntilDefined(() => box.get(), { signal: controller.signal });
      // In the "before" case this second abort does nothing, as a signal aborts only once.
      controller.abort();

      expect(await waiting).toMatchObject({
        isOk: false,
        error: { name: "AbortError", message: "aborted" },
      });
      expect(observersOf(box)).toEqual([]);
    },
  );
});

describe("onceDefined", () => {
  it("calls back once, unless it is called off before", () => {
    const box = createBox();
    const calls: unknown[] = [];
    onceDefined(
      () => box.get(),
      (value) => calls.push(value),
    );
    const callOff = onceDefined(
      () => box.get(),
      () => calls.push("called off"),
    );

    // The box is still empty here, so the second callback has not had its chance yet.
    callOff();
    runInAction(() => box.set(1));
    // The first value has disposed of the reaction, so 2 is not passed on.
    runInAction(() => box.set(2));

    expect(calls).toEqual([1]);
  });
});
