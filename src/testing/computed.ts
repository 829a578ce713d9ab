import { autorun, computed, type IComputedValue } from "mobx";
import { onTestFinished } from "vitest";

/**
 * Lists the values that something observable has from now on, until the test has finished:
 *
 *     const seen = followComputed(numberOfPods);
 *     …
 *     expect(seen).toEqual([0, 3]);
 */
export const followComputed = <Value>(followed: {
  readonly get: () => Value;
}): readonly Value[] => {
  const seen: Value[] = [];
  onTestFinished(autorun(() => seen.push(followed.get())) as () => void);

  return seen;
};

/** A computed value that tells how many times it was computed. */
export const getCountedComputed = <Value>(
  getValue: () => Value,
): IComputedValue<Value> & { readonly getCount: () => number } => {
  let count = 0;

  return Object.assign(
    computed(() => {
      count += 1;

      return getValue();
    }),
    { getCount: () => count },
  );
};
