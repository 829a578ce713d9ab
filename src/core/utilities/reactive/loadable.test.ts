/*
 * Checks the loadable helpers against both kinds of input, loaded and loading. A table runs the
 * mapping and fallback helpers in both call forms, with the loadable given first or handed over
 * later. Separate tests cover object identity, unwrapping, flattening and waiting, the last driven
 * by a MobX box that changes in an action.
 */
import { computed, getObserverTree, observable, runInAction } from "mobx";
import { describe, expect, it } from "vitest";
import {
  type Loadable,
  loadableFlatten,
  loadableMap,
  loadableMapOr,
  loadableMapOrElse,
  loadableUnwrap,
  loadableUnwrapOr,
  loadableUnwrapOrElse,
  loaded,
  loading,
  waitUntilLoaded,
} from "./loadable.ts";

const double = (value: number) => value * 2;
const getFallback = () => "fallback";

describe("loadables", () => {
  // Each row holds a name, an operation, and what it gives for `loaded(2)` and for `loading()`.
  // Rows named "last" leave the loadable out of the first call and get back a function that takes
  // it. An explicit `undefined` fallback still counts as an argument, so `loadableUnwrapOr(given,
  // undefined)` runs at once.
  it.each<[string, (loadable: Loadable<number>) => unknown, unknown, unknown]>([
    ["loadableMap", (given) => loadableMap(given, double), loaded(4), loading()],
    ["loadableMap, last", loadableMap(double), loaded(4), loading()],
    ["loadableMapOr", (given) => loadableMapOr(given, double, "no"), 4, "no"],
    ["loadableMapOr, last", loadableMapOr(double, "no"), 4, "no"],
    ["loadableMapOrElse", (given) => loadableMapOrElse(given, double, getFallback), 4, "fallback"],
    ["loadableMapOrElse, last", loadableMapOrElse(double, getFallback), 4, "fallback"],
    ["loadableUnwrapOr", (given) => loadableUnwrapOr(given, undefined), 2, undefined],
    ["loadableUnwrapOr, last", loadableUnwrapOr(undefined), 2, undefined],
    ["loadableUnwrapOrElse", (given) => loadableUnwrapOrElse(given, getFallback), 2, "fallback"],
    ["loadableUnwrapOrElse, last", loadableUnwrapOrElse(getFallback), 2, "fallback"],
  ])("%s", (_name, operate, ofLoaded, ofLoading) => {
    expect(operate(loaded(2))).toEqual(ofLoaded);
    expect(operate(loading())).toEqual(ofLoading);
  });

  it("stay the same object while loading", () => {
    const given = loading();

    // `toEqual` would accept a new loading object as well, so identity is compared.
    expect(loadableMap(given, double)).toBe(given);
  });

  it("loadableUnwrap insists on a value", () => {
    expect(loadableUnwrap(loaded(undefined))).toBeUndefined();
    expect(() => loadableUnwrap(loading())).toThrow(
      "Encountered unexpected loading state while unwrapping a loadable",
    );
  });

  it("loadableFlatten stops at the first that is loading", () => {
    function* endless() {
      yield loaded(1);

      // The source never ends, so the test finishes only if flattening stops reading at the first
      // loading one.
      while (true) {
        yield loading();
      }
    }

    expect(loadableFlatten(endless())).toEqual(loading());
    expect(loadableFlatten([loaded(1), loaded(2)])).toEqual(loaded([1, 2]));
    expect(loadableFlatten([])).toEqual(loaded([]));
  });

  it("waitUntilLoaded waits for any value, and no longer", async () => {
    const box = observable.box<Loadable<undefined>>(loading());
    const waiting = waitUntilLoaded(computed(() => box.get()));
    runInAction(() => box.set(loaded(undefined)));

    // A loaded `undefined` ends the wait, as the kind decides and not the value inside.
    expect(await waiting).toBeUndefined();
    expect(await waitUntilLoaded(box)).toBeUndefined();
    // Both waits are over by now, so neither may still observe the box.
    expect(getObserverTree(box).observers).toBeUndefined();
  });
});
