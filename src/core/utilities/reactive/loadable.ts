/*
 * Models a value as either loading or loaded, told apart by `kind`, with helpers to map, unwrap,
 * combine and await it. The mapping and fallback helpers go through `orLoadableLast`, which
 * compares the number of arguments given with the number the operation declares: with fewer, it
 * returns a function that takes the loadable. Their operations therefore must not use default or
 * rest parameters, which JavaScript leaves out of that number.
 */
import { orResultLast as orLoadableLast } from "#core/utilities/results/result-last.ts";
import type { Reactive } from "./reactive.ts";
import { onceDefined } from "./wait-until-defined.ts";

export type Loading = { readonly kind: "loading" };
export type Loaded<Value> = { readonly kind: "loaded"; readonly value: Value };

/** A value that may still be on its way. */
export type Loadable<Value> = Loading | Loaded<Value>;

export const loading = (): Loading => ({ kind: "loading" });
export const loaded = <Value>(value: Value): Loaded<Value> => ({ kind: "loaded", value });

export const isLoading = (loadable: Loadable<unknown>): loadable is Loading =>
  loadable.kind === "loading";

export const isLoaded = <Value>(loadable: Loadable<Value>): loadable is Loaded<Value> =>
  loadable.kind === "loaded";

/**
 * The operations work on `unknown`; callers get their types from the overloads written on each
 * constant.
 */
type AnyMapper = (value: unknown) => unknown;

/** `loadableMap(pods, countPods)`, or `pipeline(pods, loadableMap(countPods))` */
export const loadableMap: {
  <Value, Mapped>(
    mapper: (value: Value) => Mapped,
  ): (loadable: Loadable<Value>) => Loadable<Mapped>;
  <Value, Mapped>(loadable: Loadable<Value>, mapper: (value: Value) => Mapped): Loadable<Mapped>;
} = orLoadableLast((loadable: Loadable<unknown>, mapper: AnyMapper) =>
  isLoaded(loadable) ? loaded(mapper(loadable.value)) : loadable,
);

/**
 * `getFallback` runs only while loading, so a costly fallback or one with side effects is left
 * alone once there is a value.
 */
export const loadableMapOrElse: {
  <Value, Mapped, Fallback>(
    mapper: (value: Value) => Mapped,
    getFallback: () => Fallback,
  ): (loadable: Loadable<Value>) => Mapped | Fallback;
  <Value, Mapped, Fallback>(
    loadable: Loadable<Value>,
    mapper: (value: Value) => Mapped,
    getFallback: () => Fallback,
  ): Mapped | Fallback;
} = orLoadableLast((loadable: Loadable<unknown>, mapper: AnyMapper, getFallback: () => unknown) =>
  isLoaded(loadable) ? mapper(loadable.value) : getFallback(),
);

/**
 * The fallback is a finished value here, worked out by the caller even if it goes unused. With a
 * doubling mapper and "no", `loaded(2)` gives 4 and `loading()` gives "no".
 */
export const loadableMapOr: {
  <Value, Mapped, Fallback>(
    mapper: (value: Value) => Mapped,
    fallback: Fallback,
  ): (loadable: Loadable<Value>) => Mapped | Fallback;
  <Value, Mapped, Fallback>(
    loadable: Loadable<Value>,
    mapper: (value: Value) => Mapped,
    fallback: Fallback,
  ): Mapped | Fallback;
} = orLoadableLast((loadable: Loadable<unknown>, mapper: AnyMapper, fallback: unknown) =>
  isLoaded(loadable) ? mapper(loadable.value) : fallback,
);

export const loadableUnwrap = <Value>(loadable: Loadable<Value>): Value => {
  if (isLoading(loadable)) {
    // Throws instead of giving `undefined`, which a loaded value may be, too.
    throw new Error("Encountered unexpected loading state while unwrapping a loadable");
  }

  return loadable.value;
};

export const loadableUnwrapOrElse: {
  /**
   * `Value` belongs to the returned function, since the first call knows only the fallback and
   * could not infer it.
   */
  <Fallback>(getFallback: () => Fallback): <Value>(loadable: Loadable<Value>) => Value | Fallback;
  <Value, Fallback>(loadable: Loadable<Value>, getFallback: () => Fallback): Value | Fallback;
} = orLoadableLast((loadable: Loadable<unknown>, getFallback: () => unknown) =>
  isLoaded(loadable) ? loadable.value : getFallback(),
);

export const loadableUnwrapOr: {
  <Fallback>(fallback: Fallback): <Value>(loadable: Loadable<Value>) => Value | Fallback;
  <Value, Fallback>(loadable: Loadable<Value>, fallback: Fallback): Value | Fallback;
} = orLoadableLast((loadable: Loadable<unknown>, fallback: unknown) =>
  isLoaded(loadable) ? loadable.value : fallback,
);

/** All values once every one is loaded. What follows the first loading one is not looked at. */
export const loadableFlatten = <Value>(loadables: Iterable<Loadable<Value>>): Loadable<Value[]> => {
  const values: Value[] = [];

  for (const loadable of loadables) {
    if (isLoading(loadable)) {
      // Returning from the loop also closes the iterator, so an endless generator will do. Values
      // gathered so far are dropped.
      return loading();
    }

    values.push(loadable.value);
  }

  // An empty input comes straight here and counts as loaded, with an empty list.
  return loaded(values);
};

export const waitUntilLoaded = <Value>(loadable: Reactive<Loadable<Value>>): Promise<Value> =>
  new Promise((resolve) => {
    onceDefined(
      () => {
        const current = loadable.get();

        // Hands over the wrapper and not its value: `onceDefined` keeps waiting on a missing
        // value, so a loaded `undefined` would never resolve the promise.
        return isLoaded(current) ? current : undefined;
      },
      ({ value }) => resolve(value),
    );
  });
