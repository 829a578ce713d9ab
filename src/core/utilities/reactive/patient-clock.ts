import { computed, type IComputedValue, observable, runInAction } from "mobx";

/**
 * A clock that stands still while something is under way which its next tick would begin anew: an answer that takes
 * longer than from tick to tick would never arrive.
 */
export const createPatientClock = (clock: IComputedValue<unknown>) => {
  const underWay = observable.box(0);
  const add = (count: number) => runInAction(() => underWay.set(underWay.get() + count));
  let latest: unknown;

  const time = computed(() => {
    // Read in any case: a clock that nobody observes would begin anew, and tick at once.
    const now = clock.get();

    if (underWay.get() === 0) {
      latest = now;
    }

    return latest;
  });

  return {
    get: (): unknown => time.get(),

    waitFor: async <Value>(work: Promise<Value>): Promise<Value> => {
      // Who reads the clock may be a computed value, which must not change anything.
      await Promise.resolve();
      add(1);

      try {
        return await work;
      } finally {
        // Who waits for the answer takes it first: what has begun anew by then would leave it aside.
        setTimeout(() => add(-1));
      }
    },
  };
};
